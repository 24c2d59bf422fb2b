import { backCoverLast } from '@share/book/backCoverLast.ts'
import { PDFCallBack } from '@share/moduleTypes/pdfCallBack.ts'
import { ConvertError } from './convertError.ts'
import { type BookPage, type LayoutOptions, layOutPages, pagesOfRange } from './pageLayout.ts'
import { PdfFile } from './pdfium/PdfFile.ts'
import { compilePdfium, startPdfium } from './pdfium/pdfium.ts'
import type { PdfSource } from './PdfSource.ts'

export interface SourceOptions extends LayoutOptions, PdfSource {
  range: string
  /** Leaves out what is cut off the printed sheet. */
  isTrimmed: boolean
  mostPages: number
}

/** The options of a run that opens the PDF. */
export const sourceOptions = (options: Map<string, string>): SourceOptions => ({
  pdf: options.get('-F') ?? '',
  password: options.get('-G') ?? '',
  range: options.get('-R') ?? '',
  wide: options.get('-WIDEPAGE') ?? '0',
  isRightToLeft: options.get('-r2l') === '1',
  isTrimmed: options.get('-bleed') === '1',
  mostPages: Number(options.get('-limit') ?? Infinity)
})

export const openPdf = async ({ pdf, password }: PdfSource) =>
  PdfFile.open(await startPdfium(await compilePdfium()), pdf, password)

/** The pages that a PDF gives: by the PDF page that they come from, and in the order of the finished book. */
interface Layout {
  byPdfPage: BookPage[][]
  bookPages: BookPage[]
}

export function layOut(file: PdfFile, options: SourceOptions): Layout {
  const pages = pagesOfRange(options.range, file.pageCount)
  if (!pages.length)
    throw new ConvertError(PDFCallBack.cParamError, `The PDF has no page in the range ${options.range}.`)
  if (pages.length > options.mostPages) {
    throw new ConvertError(PDFCallBack.cpdfTooMuchPage, `The PDF has more than ${options.mostPages} pages.`)
  }
  const byPdfPage = layOutPages(file.pageShapes(options.isTrimmed), pages, options)
  return { byPdfPage, bookPages: backCoverLast(byPdfPage.flat(), options.wide) }
}
