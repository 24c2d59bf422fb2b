import type { BookFrame } from '../turn/BookFrame.ts'

export interface Margins {
  top: number
  right: number
  bottom: number
  left: number
}

interface Room {
  width: number
  height: number
  margins: Margins
  /** A closed book moves to the middle; otherwise its spine stays there. */
  centred: boolean
}

interface PageShape {
  width: number
  height: number
  twoPages: boolean
  boundAtTop: boolean
}

/** The largest book that fits between the margins, in whole pixels, and its place at a balance (see PageTurner). */
export function layOutBook(
  { width, height, margins, centred }: Room,
  page: PageShape
): (balance: number) => BookFrame {
  const freeWidth = Math.max(40, width - margins.left - margins.right)
  const freeHeight = Math.max(40, height - margins.top - margins.bottom)
  const across = page.twoPages && !page.boundAtTop ? 2 : 1
  const down = page.twoPages && page.boundAtTop ? 2 : 1
  const scale = Math.min(freeWidth / across / page.width, freeHeight / down / page.height)
  const pageWidth = Math.max(20, Math.floor(page.width * scale))
  const pageHeight = Math.max(20, Math.floor(page.height * scale))
  const middle = { x: margins.left + freeWidth / 2, y: margins.top + freeHeight / 2 }
  const slide = centred || !page.twoPages ? 0.5 : 0

  return (balance) => ({
    pageWidth,
    pageHeight,
    boundAtTop: page.boundAtTop,
    spine: page.boundAtTop
      ? { x: Math.round(middle.x - pageWidth / 2), y: Math.round(middle.y + balance * slide * pageHeight) }
      : { x: Math.round(middle.x + balance * slide * pageWidth), y: Math.round(middle.y - pageHeight / 2) }
  })
}
