import type { Edges, PdfPage } from '../pdfium/PdfPage.ts'
import { bareFunction, withMemory } from '../pdfium/pdfium.ts'
import { FORM, forEachPiece, meet, TEXT } from '../pdfium/pieces.ts'

/** A page with more drawings is as soon drawn as searched. */
const MOST_DRAWINGS = 50
/** In points. Thinner ones underline words, or frame them. */
const LEAST_COVER = 1.5
/** The least brightness that could be taken for white. */
const BRIGHT = 0xc0
const OPAQUE = 0xff
const LINK = 2

/**
 * Whether some of a page's text, or of that in some areas, may lie under something, or be as bright as its ground. Most
 * pages of a novel can't.
 */
export function mayHideText(page: PdfPage, areas?: Edges[]): boolean {
  const { pdfium } = page.file
  const getBounds = bareFunction(pdfium, 'FPDFPageObj_GetBounds')
  const getColor = bareFunction(pdfium, 'FPDFPageObj_GetFillColor')
  const getMode = bareFunction(pdfium, 'FPDFTextObj_GetTextRenderMode')
  const texts: Edges[] = []
  const drawings: Edges[] = []
  let isOdd = hasNotes(page)
  withMemory(pdfium, 16, (at) => {
    forEachPiece(page, (piece, type) => {
      if (isOdd) return
      if (!getBounds(piece, at, at + 4, at + 8, at + 12)) {
        isOdd = type === FORM
        return
      }
      const [left, bottom, right, top] = pdfium.pdfium.HEAPF32.subarray(at >> 2, (at >> 2) + 4)
      const edges: Edges = [left, bottom, right, top]
      if (areas && !areas.some((area) => meet(area, edges))) return
      const places = type === TEXT ? texts : drawings
      places.push(edges)
      // What lies within a form has measures of its own.
      isOdd = type === FORM
      if (type === TEXT) {
        const isFilled = getMode(piece) === 0 && getColor(piece, at, at + 4, at + 8, at + 12)
        const [red, green, blue, alpha] = pdfium.pdfium.HEAPU32.subarray(at >> 2, (at >> 2) + 4)
        isOdd = !isFilled || Math.min(red, green, blue) >= BRIGHT || alpha < OPAQUE
      }
    })
  })
  return (
    isOdd ||
    drawings.length > MOST_DRAWINGS ||
    drawings.some((drawing) => isCover(drawing) && texts.some((text) => meet(text, drawing)))
  )
}

/** Notes, stamps and fields may cover something. */
function hasNotes({ file: { pdfium }, handle }: PdfPage) {
  for (let index = pdfium.FPDFPage_GetAnnotCount(handle) - 1; index >= 0; index--) {
    const note = pdfium.FPDFPage_GetAnnot(handle, index)
    const type = pdfium.FPDFAnnot_GetSubtype(note)
    pdfium.FPDFPage_CloseAnnot(note)
    if (type !== LINK) return true
  }
  return false
}

const isCover = ([left, bottom, right, top]: Edges) => Math.min(right - left, top - bottom) > LEAST_COVER
