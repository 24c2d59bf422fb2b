import type { Box } from '../pageLayout.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import { withMemory } from '../pdfium/pdfium.ts'

export interface Character {
  text: string
  /** Null for the blanks and line ends that stand only between two pieces of text. */
  box: Box | null
}

/** What a word that was divided at the end of a line has in place of its hyphen. */
export const DIVISION = '\u0002'

/** The characters of a page in the order of reading. */
export function readCharacters(page: PdfPage): Character[] {
  const { pdfium } = page.file
  const text = pdfium.FPDFText_LoadPage(page.handle)
  if (!text) return []
  try {
    return withMemory(pdfium, 16, (at) =>
      Array.from({ length: pdfium.FPDFText_CountChars(text) }, (_, index): Character => {
        const hasBox = pdfium.FPDFText_GetLooseCharBox(text, index, at)
        const [left, top, right, bottom] = pdfium.pdfium.HEAPF32.subarray(at >> 2, (at >> 2) + 4)
        return {
          text: toText(
            pdfium.FPDFText_GetUnicode(text, index),
            pdfium.FPDFText_HasUnicodeMapError(text, index) === 1
          ),
          box: hasBox && right !== left ? page.displayed([left, bottom, right, top]) : null
        }
      })
    )
  } finally {
    pdfium.FPDFText_ClosePage(text)
  }
}

/** A font may not tell which characters its glyphs are: their numbers then mean something only as plain letters. */
const toText = (code: number, isGuess: boolean) =>
  code > 0 && code < (isGuess ? 0x7f : 0x110000) ? String.fromCodePoint(code) : ''

export function unite(boxes: Box[]): Box {
  const x = Math.min(...boxes.map((box) => box.x))
  const y = Math.min(...boxes.map((box) => box.y))
  return {
    x,
    y,
    width: Math.max(...boxes.map((box) => box.x + box.width)) - x,
    height: Math.max(...boxes.map((box) => box.y + box.height)) - y
  }
}

const contains = (outer: Box, x: number, y: number) =>
  x >= outer.x && x <= outer.x + outer.width && y >= outer.y && y <= outer.y + outer.height

/** The box within a part of the page, in shares of that part; null when it belongs to another part. */
export function boxInPart(box: Box, part: Box): Box | null {
  if (!contains(part, box.x + box.width / 2, box.y + box.height / 2)) return null
  const share = (value: number) => Math.round(value * 1e5) / 1e5
  return {
    x: share((box.x - part.x) / part.width),
    y: share((box.y - part.y) / part.height),
    width: share(box.width / part.width),
    height: share(box.height / part.height)
  }
}
