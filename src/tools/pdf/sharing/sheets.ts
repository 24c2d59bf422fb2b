import type { BookPage, Box } from '../pageLayout.ts'

/** A part of a PDF page that is a page of the book. */
interface SheetPart {
  /** The book page's number, from 1. */
  number: number
  crop: Box
}

/** A page of the PDF with all that the book takes of it: opened once, whoever works on it. */
export interface Sheet {
  page: number
  parts: SheetPart[]
}

/** Groups the pages of the book, given in its order, by the PDF pages that they come from. */
export function toSheets(bookPages: BookPage[]): Sheet[] {
  const sheets = new Map<number, Sheet>()
  for (const [index, { page, crop }] of bookPages.entries()) {
    const sheet = sheets.get(page) ?? { page, parts: [] }
    sheet.parts.push({ number: index + 1, crop })
    sheets.set(page, sheet)
  }
  return [...sheets.values()]
}
