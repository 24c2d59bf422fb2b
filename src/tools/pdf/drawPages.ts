import { PDFCallBack } from '@share/moduleTypes/pdfCallBack.ts'
import { ConvertError } from './convertError.ts'
import type { DrawOptions } from './jobs/drawSheet.ts'
import type { BookPage } from './pageLayout.ts'
import type { PdfSource } from './sharing/jobs.ts'
import { shareOut } from './sharing/shareOut.ts'
import { toSheets } from './sharing/sheets.ts'

/** Draws the pages of the book, given in the order of the options' files. */
export async function drawPages(
  source: PdfSource,
  pages: BookPage[],
  options: DrawOptions,
  onSheet: () => void
) {
  const sheets = toSheets(pages)
  let readable = 0
  await shareOut('drawSheet', options, source, sheets, ({ isReadable }) => {
    if (isReadable) readable++
    onSheet()
  })
  if (!readable) throw new ConvertError(PDFCallBack.cpdfLoadFailed, 'No page of the PDF is readable.')
}
