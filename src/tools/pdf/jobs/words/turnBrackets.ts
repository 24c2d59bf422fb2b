import type { Letter } from './Letter.ts'

const OPENING = '([{«'
const CLOSING = ')]}»'
const ALL = OPENING + CLOSING

/**
 * In a line read from the right some programs name a bracket as it is written, others as it looks there. Which way it
 * opens shows on its neighbours.
 */
export function turnBrackets(letters: Letter[]): Letter[] {
  const isEdge = (place: number, marks: RegExp) => !letters[place] || marks.test(letters[place].text)
  return letters.map((letter, place) => {
    const bracket = ALL.indexOf(letter.text)
    if (bracket < 0 || !letter.text) return letter
    const opens = isEdge(place - 1, BLANK)
    const closes = isEdge(place + 1, BLANK_OR_STOP)
    if (opens === closes) return letter
    return { ...letter, text: (opens ? OPENING : CLOSING)[bracket % OPENING.length] }
  })
}

const BLANK = /^\s/
const BLANK_OR_STOP = /^[\s.,:;!?،؛؟]/
