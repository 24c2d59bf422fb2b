import { WHOLE_PAGE } from '../pageLayout.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import { boxInPart, withPageText } from './PageText.ts'
import { Sight } from './Sight.ts'
import { type PlacedWord, toWords } from './words/toWords.ts'

/** The words of a page that can be seen on it, and whether there are others. */
export function seenWords(page: PdfPage) {
  const words: PlacedWord[] = []
  let hasOthers = false
  withPageText(page, (text) => {
    const sight = new Sight(page, text)
    for (const word of toWords(text).filter(({ box }) => boxInPart(box, WHOLE_PAGE))) {
      const last = words.at(-1)
      if (sight.isSeen(word.letters)) words.push(word)
      else {
        hasOthers = true
        if (last && word.word.endsWith(' ')) last.word = `${last.word.trimEnd()} `
      }
    }
  })
  return { words, hasOthers }
}
