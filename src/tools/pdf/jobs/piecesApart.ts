import type { Edges, PdfPage } from '../pdfium/PdfPage.ts'
import { bareFunction, fourAt, withMemory } from '../pdfium/pdfium.ts'
import { FORM, forEachPiece, meet, TEXT } from '../pdfium/pieces.ts'

/** So many thin drawings may cover a text together. */
const HATCHING = 50
/** In points. Thinner ones underline words, or frame them. */
const LEAST_COVER = 1.5
/** They divide a page for a faster search; their height is in points. */
const [STRIPES, STRIPE] = [100, 10]
/** The least brightness that could be taken for white. */
const BRIGHT = 0xc0
const OPAQUE = 0xff
const LINK = 2

/**
 * The pieces of a page that neither cover text nor may be covered. False when no text, or none in some areas, may lie
 * under something or be as bright as its ground, as on most pages of a novel.
 */
export function piecesApart(page: PdfPage, areas?: Edges[]): Set<number> | false {
  const { pdfium } = page.file
  const getBounds = bareFunction(pdfium, 'FPDFPageObj_GetBounds')
  const getColor = bareFunction(pdfium, 'FPDFPageObj_GetFillColor')
  const getMode = bareFunction(pdfium, 'FPDFTextObj_GetTextRenderMode')
  const getClip = bareFunction(pdfium, 'FPDFPageObj_GetClipPath')
  const countClips = bareFunction(pdfium, 'FPDFClipPath_CountPaths')
  const isBlended = bareFunction(pdfium, 'FPDFPageObj_HasTransparency')
  return withMemory(pdfium, 16, (at) => {
    const hasBounds = (piece: number) => getBounds(piece, at, at + 4, at + 8, at + 12) !== 0
    const edgesOf = (piece: number) => {
      const edges = hasBounds(piece) && fourAt(pdfium.pdfium.HEAPF32, at)
      return edges && (!areas || areas.some((area) => meet(area, edges))) ? edges : null
    }
    const isPlain = (text: number) => {
      if (getMode(text) !== 0 || !getColor(text, at, at + 4, at + 8, at + 12)) return false
      const [red, green, blue, alpha] = fourAt(pdfium.pdfium.HEAPU32, at)
      return Math.min(red, green, blue) < BRIGHT && alpha >= OPAQUE
    }
    /** By a path or a mask, which may leave nothing of it. */
    const isCut = (text: number) => countClips(getClip(text)) > 0 || isBlended(text) !== 0
    const texts: number[] = []
    const drawings = new Map<number, Edges>()
    let isOdd = hasNotes(page)
    let form = -1
    forEachPiece(page, (piece, type, place) => {
      if (isOdd) return
      // Text within a form has measures of its own.
      if (place === form) isOdd = type === TEXT
      else if (type === TEXT) {
        texts.push(piece)
        isOdd = !isPlain(piece) && edgesOf(piece) !== null
      } else {
        const edges = edgesOf(piece)
        if (edges) drawings.set(piece, edges)
        if (type === FORM) form = place
        isOdd = type === FORM && !hasBounds(piece)
      }
    })
    const apart = new Set<number>()
    if (isOdd) return apart
    const covers = [...drawings.values()].filter((edges) => drawings.size > HATCHING || isCover(edges))
    if (!covers.length) return false
    const isCovered = meeting(covers)
    const covered: Edges[] = []
    for (const text of texts) {
      const edges = edgesOf(text)
      if (edges && isCovered(edges)) covered.push(edges)
      else if (!isCut(text)) apart.add(text)
    }
    const isCovering = meeting(covered)
    for (const [drawing, edges] of drawings) if (!isCovering(edges)) apart.add(drawing)
    return covered.length > 0 && apart
  })
}

/** Tells what meets one of many rectangles. Those of a map are too many to be gone through for each of its names. */
function meeting(all: Edges[]) {
  const stripes = Array.from({ length: STRIPES }, (): Edges[] => [])
  const place = (y: number) => Math.min(Math.max(Math.floor(y / STRIPE), 0), STRIPES - 1)
  const stripesOf = ([, bottom, , top]: Edges) => stripes.slice(place(bottom), place(top) + 1)
  for (const edges of all) for (const stripe of stripesOf(edges)) stripe.push(edges)
  return (edges: Edges) => stripesOf(edges).some((stripe) => stripe.some((other) => meet(edges, other)))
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
