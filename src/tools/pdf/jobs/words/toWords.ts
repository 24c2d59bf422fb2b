import { UNSPACED } from '@share/book/searchTexts.ts'
import type { Box } from '../../pageLayout.ts'
import { DIVISION, type PageText, unite } from '../PageText.ts'
import { closeSyllables } from './closeSyllables.ts'
import { joinAccents } from './joinAccents.ts'
import { isBlank, type Letter, lettersOf, type Mend } from './Letter.ts'
import { markDivisions } from './markDivisions.ts'
import { readFromRight } from './readFromRight.ts'

export interface PlacedWord {
  /** With the blank that follows it: readers join words as they stand. */
  word: string
  box: Box
  letters: Letter[]
}

const MENDS: Mend[] = [markDivisions, joinAccents, closeSyllables, readFromRight]

/** The words of a page, as they are searched for, read aloud and marked. */
export function toWords(page: PageText): PlacedWord[] {
  const text = page.characters.join('')
  const mends = MENDS.filter(({ sign }) => sign.test(text))
  return gather(mends.reduce<Letter[]>((mended, { mend }) => mend(mended, page), lettersOf(page)))
}

const FIRST_UNSPACED = '\u2e80'

function gather(letters: Letter[]): PlacedWord[] {
  const words: PlacedWord[] = []
  let word = ''
  let box: Box | null = null
  let from: Letter[] = []
  let isDivided = false

  const end = () => {
    if (word && box) words.push({ word, box, letters: from })
    word = ''
    box = null
    from = []
  }
  for (const letter of letters) {
    const { text } = letter
    if (text === DIVISION) {
      end()
      isDivided = true
    } else if (isBlank(letter)) {
      end()
      const last = words.at(-1)
      if (last && text && !isDivided && !last.word.endsWith(' ')) last.word += ' '
    } else if (text > ' ') {
      const before = words.at(-1)
      if (isDivided && before && hasHyphen(before.word, text)) before.word += '-'
      isDivided = false
      // Such a word is one character, so that what was found can be marked closely.
      const standsAlone = text >= FIRST_UNSPACED && UNSPACED.test(text)
      if (standsAlone) {
        end()
        // A line of these scripts may end in the middle of a word.
        const last = words.at(-1)
        if (last && UNSPACED.test(last.word)) last.word = last.word.trimEnd()
      }
      word += text
      from.push(letter)
      if (letter.box) box = box ? unite(box, letter.box) : letter.box
      if (standsAlone) end()
    }
  }
  end()
  return words
}

/** Whether a word that is divided at a line's end has a hyphen there anyway, as "Jean-Paul", "COVID-19" and addresses do. */
const hasHyphen = (word: string, next: string) =>
  /\p{N}/u.test(next) || (/\p{Ll}$/u.test(word) && /\p{Lu}/u.test(next)) || /^www\.|:\/\/|@/.test(word)
