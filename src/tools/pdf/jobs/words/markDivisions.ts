import { DIVISION, SOFT_HYPHEN } from '../PageText.ts'
import type { Mend } from './Letter.ts'

const HYPHEN = '\u2010'

/**
 * PDFium marks words that were divided with "-" at the end of a line. Browsers take U+2010 for that, and leave "-" to
 * words that are written with it.
 */
export const markDivisions: Mend = {
  sign: new RegExp(`[${HYPHEN}${SOFT_HYPHEN}]`),
  mend(letters, { boxOf }) {
    const isLast = (place: number) => letters[place + 1]?.text === '\r'
    const hasHyphens = letters.some(({ text }, place) => text === HYPHEN && isLast(place))
    return letters.flatMap((letter, place) => {
      const { text, index } = letter
      if (text === SOFT_HYPHEN && !boxOf(index)) return []
      if (text === HYPHEN && isLast(place)) return { ...letter, text: DIVISION }
      if (text === DIVISION && hasHyphens)
        return [
          { ...letter, text: '-' },
          { ...letter, text: DIVISION }
        ]
      return letter
    })
  }
}
