import type { Box } from '../pageLayout.ts'
import { type Character, DIVISION, unite } from './PageText.ts'

export interface PlacedWord {
  /** With the blank that follows it: readers join words as they stand. */
  word: string
  box: Box
}

/** Scripts written without blanks: a word is one character, so that what was found can be marked closely. */
const UNSPACED = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u3000-\u303f\uff00-\uff60]/u
const FIRST_UNSPACED = '\u2e80'

export function toWords(characters: Character[]): PlacedWord[] {
  const words: PlacedWord[] = []
  let text = ''
  let boxes: Box[] = []
  let isDivided = false

  const end = () => {
    if (text && boxes.length) words.push({ word: text, box: unite(boxes) })
    text = ''
    boxes = []
  }
  for (const character of characters) {
    if (character.text === DIVISION) {
      end()
      isDivided = true
    } else if (!character.text.trim()) {
      end()
      const last = words.at(-1)
      if (last && character.text && !isDivided && !last.word.endsWith(' ')) last.word += ' '
    } else if (character.text > ' ') {
      isDivided = false
      const standsAlone = character.text >= FIRST_UNSPACED && UNSPACED.test(character.text)
      if (standsAlone) end()
      text += character.text
      if (character.box) boxes.push(character.box)
      if (standsAlone) end()
    }
  }
  end()
  return words
}
