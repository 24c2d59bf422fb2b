import type { Box } from '../pageLayout.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import { bareFunction, withMemory } from '../pdfium/pdfium.ts'

/** What a word that was divided at the end of a line has in place of its hyphen. */
export const DIVISION = '\u0002'

/** The text of a page in the order of reading. */
export interface PageText {
  /** Some blanks and line ends among them stand only between two pieces of text. */
  characters: string[]
  /** Where a character stands on the page; null for one that takes no room. */
  boxOf(index: number): Box | null
}

/** Runs work with the text of a page. Places are looked up as they are asked for, since that takes longest. */
export function withPageText<Result>(page: PdfPage, work: (text: PageText) => Result): Result | null {
  const { pdfium } = page.file
  const text = pdfium.FPDFText_LoadPage(page.handle)
  if (!text) return null
  const getCode = bareFunction(pdfium, 'FPDFText_GetUnicode')
  const isGuess = bareFunction(pdfium, 'FPDFText_HasUnicodeMapError')
  const getBox = bareFunction(pdfium, 'FPDFText_GetLooseCharBox')
  const characters: string[] = []
  const count = pdfium.FPDFText_CountChars(text)
  for (let index = 0; index < count; index++) {
    characters.push(toText(getCode(text, index), isGuess(text, index) === 1))
  }
  try {
    return withMemory(pdfium, 16, (at) => {
      const boxOf = (index: number) => {
        if (!getBox(text, index, at)) return null
        const { HEAPF32 } = pdfium.pdfium
        const first = at >> 2
        const [left, top, right, bottom] = HEAPF32.subarray(first, first + 4)
        return right === left ? null : page.displayed([left, bottom, right, top])
      }
      return work({ characters, boxOf })
    })
  } finally {
    pdfium.FPDFText_ClosePage(text)
  }
}

/** A font may not tell which characters its glyphs are: their numbers then mean something only as plain letters. */
const toText = (code: number, isGuess: boolean) =>
  code > 0 && code < (isGuess ? 0x7f : 0x110000) ? String.fromCodePoint(code) : ''

export function unite(a: Box, b: Box): Box {
  const x = Math.min(a.x, b.x)
  const y = Math.min(a.y, b.y)
  return {
    x,
    y,
    width: Math.max(a.x + a.width, b.x + b.width) - x,
    height: Math.max(a.y + a.height, b.y + b.height) - y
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
