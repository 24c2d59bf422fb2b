import type { PdfPage } from './PdfPage.ts'
import { bareFunction } from './pdfium.ts'

export const TEXT = 1
export const FORM = 5

/** Shows every piece that a page is drawn with, also those within others. */
export function forEachPiece(
  { file: { pdfium }, handle }: PdfPage,
  work: (piece: number, type: number) => void
) {
  const getType = bareFunction(pdfium, 'FPDFPageObj_GetType')
  const visit = (owner: number, count: number, name: 'FPDFPage_GetObject' | 'FPDFFormObj_GetObject') => {
    const getPiece = bareFunction(pdfium, name)
    for (let index = 0; index < count; index++) {
      const piece = getPiece(owner, index)
      const type = getType(piece)
      work(piece, type)
      if (type === FORM) visit(piece, pdfium.FPDFFormObj_CountObjects(piece), 'FPDFFormObj_GetObject')
    }
  }
  visit(handle, pdfium.FPDFPage_CountObjects(handle), 'FPDFPage_GetObject')
}
