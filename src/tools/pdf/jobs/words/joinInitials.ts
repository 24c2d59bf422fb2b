import type { Letter, Mend } from './Letter.ts'

/**
 * PDFium ends the line behind a large first letter that stands beside several lines (a drop cap). It stays a word of its
 * own, without a blank, so that what was found is marked closely.
 */
export const joinInitials: Mend = {
  sign: /(?:^|\s)\p{Lu}\r\n[\p{L}’']/u,
  mend(letters, { boxOf }) {
    // A page that has no written blanks doesn't tell "A fter" from "A tale".
    const hasBlanks = letters.some(({ text, index }) => text === ' ' && boxOf(index))
    const isJoint = (place: number) => {
      if (letters[place]?.text !== '\r') return false
      const [initial, next, second] = [place - 1, place + 2, place + 3].map((at) => letters[at])
      // The letter of a list stands beside "Paris", that of a word beside "aris" or "ARIS".
      const isNewWord = /^\p{Lu}\P{Lu}/u.test(`${next?.text}${second?.text}`)
      return !isNewWord && isInitial(initial, next)
    }
    return hasBlanks
      ? letters.map((letter, place) =>
          isJoint(place) || isJoint(place - 1) ? { ...letter, text: '' } : letter
        )
      : letters
  }
}

function isInitial(letter?: Letter, next?: Letter) {
  if (!letter?.box || !next?.box || !/\p{Lu}/u.test(letter.text)) return false
  const [{ x, y, width, height }, small] = [letter.box, next.box]
  const gap = small.x - x - width
  const isBeside = Math.abs(gap) < small.height && small.y > y && small.y + small.height < y + height
  return isBeside && height > 2 * small.height
}
