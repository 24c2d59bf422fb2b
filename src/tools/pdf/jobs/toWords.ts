import type { Box } from '../pageLayout.ts'
import { DIVISION, type PageText, unite } from './PageText.ts'

interface PlacedWord {
  /** With the blank that follows it: readers join words as they stand. */
  word: string
  box: Box
}

/** Scripts written without blanks: a word is one character, so that what was found can be marked closely. */
const UNSPACED = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u3000-\u30ff\uff00-\uff9f]/u
const FIRST_UNSPACED = '\u2e80'

export function toWords({ characters, boxOf }: PageText): PlacedWord[] {
  const words: PlacedWord[] = []
  let word = ''
  let box: Box | null = null
  let isDivided = false

  const end = () => {
    if (word && box) words.push({ word, box })
    word = ''
    box = null
  }
  for (const [index, character] of characters.entries()) {
    if (character === DIVISION) {
      end()
      isDivided = true
    } else if (!character.trim()) {
      end()
      const last = words.at(-1)
      if (last && character && !isDivided && !last.word.endsWith(' ')) last.word += ' '
    } else if (character > ' ') {
      isDivided = false
      const standsAlone = character >= FIRST_UNSPACED && UNSPACED.test(character)
      if (standsAlone) {
        end()
        // A line of these scripts may end in the middle of a word.
        const last = words.at(-1)
        if (last && UNSPACED.test(last.word)) last.word = last.word.trimEnd()
      }
      word += character
      const place = boxOf(index)
      if (place) box = box ? unite(box, place) : place
      if (standsAlone) end()
    }
  }
  end()
  return words
}
