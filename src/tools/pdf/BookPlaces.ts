import type { BookPage } from './pageLayout.ts'
import type { PdfPlace } from './pdfium/linkTarget.ts'
import type { PdfFile } from './pdfium/PdfFile.ts'

/** Tells which page of the book shows a place of the PDF. */
export class BookPlaces {
  private readonly numbers = new Map<number, number[]>()

  constructor(
    private readonly file: PdfFile,
    private readonly bookPages: BookPage[]
  ) {
    for (const [index, { page }] of bookPages.entries()) {
      this.numbers.set(page, [...(this.numbers.get(page) ?? []), index + 1])
    }
  }

  /** The page's number, from 1; undefined when it is not in the book. */
  numberOf({ page, left }: PdfPlace): number | undefined {
    const numbers = this.numbers.get(page) ?? []
    if (numbers.length < 2 || left === null) return numbers[0]
    const x = this.file.withPage(page, (open) => open?.displayed([left, 0, left, 0]).x ?? 0)
    const half = numbers.find((number) => {
      const { crop } = this.bookPages[number - 1]
      return x >= crop.x && x < crop.x + crop.width
    })
    return half ?? numbers[0]
  }
}
