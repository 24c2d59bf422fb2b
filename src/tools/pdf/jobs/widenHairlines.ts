import type { Box } from '../pageLayout.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import { withMemory } from '../pdfium/pdfium.ts'
import { pieceReader } from '../pdfium/pieceReader.ts'
import { PATH } from '../pdfium/pieces.ts'

/**
 * As a share of the picture's longer side: a little less than the rules of books and formulas have. Wider hairlines
 * would blot out the smallest letters that plans draw with them.
 */
const THINNEST = 1 / 2200

/**
 * Plans and diagrams often have no lines but the thinnest that can be drawn, and one pixel of a large picture is next to
 * nothing when the whole page is shown. The outlines of filled shapes stay: small letters would drown in wider ones.
 */
export function widenHairlines({ file: { pdfium }, pieces, size }: PdfPage, shown: Box) {
  const thinnest = THINNEST * Math.max(size[0] * shown.width, size[1] * shown.height)
  withMemory(pdfium, 24, (at) => {
    const { strokesOf } = pieceReader(pdfium, at)
    for (const piece of pieces) {
      const strokes = piece.type === PATH && strokesOf(piece)
      if (!strokes || strokes.isFilled || !strokes.unit || strokes.pen >= thinnest) continue
      pdfium.FPDFPageObj_SetStrokeWidth(piece.handle, thinnest / strokes.unit)
    }
  })
}
