import type { BookFrame } from '../turn/BookFrame.ts'

export interface Margins {
  top: number
  right: number
  bottom: number
  left: number
}

export interface Room {
  width: number
  height: number
  margins: Margins
  /** Unequal margins then only make the book smaller. */
  centred: boolean
}

export interface PageShape {
  width: number
  height: number
  twoPages: boolean
  boundAtTop: boolean
}

/** The largest book that fits, in whole pixels, and its place at a balance (see PageTurner). */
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
  const middle = centred
    ? { x: width / 2, y: height / 2 }
    : { x: margins.left + freeWidth / 2, y: margins.top + freeHeight / 2 }
  // The book must stay clear of the larger margin even in the middle of the window.
  if (centred) {
    middle.y = Math.max(
      margins.top + (down * pageHeight) / 2,
      Math.min(middle.y, height - margins.bottom - (down * pageHeight) / 2)
    )
    middle.x = Math.max(
      margins.left + (across * pageWidth) / 2,
      Math.min(middle.x, width - margins.right - (across * pageWidth) / 2)
    )
  }

  return (balance) => ({
    pageWidth,
    pageHeight,
    boundAtTop: page.boundAtTop,
    spine: page.boundAtTop
      ? { x: Math.round(middle.x - pageWidth / 2), y: Math.round(middle.y + (balance * pageHeight) / 2) }
      : { x: Math.round(middle.x + (balance * pageWidth) / 2), y: Math.round(middle.y - pageHeight / 2) }
  })
}
