import type { Word } from './PageTexts.ts'

export interface Hit {
  page: number
  /** The text around the words found. */
  before: string
  match: string
  after: string
}

const AROUND = 40
/** Words that the excerpt has cut in two. */
const CUT_START = /^\S*\s/
const CUT_END = /\s\S*$/

/** Lower case without changing the length, so that places found stay valid in the text itself. */
const fold = (text: string) => {
  const folded = text.toLocaleLowerCase()
  return folded.length === text.length ? folded : text.toLowerCase()
}

const tidy = (text: string) => text.replace(/\s+/g, ' ')

export function* searchPages(texts: string[], wanted: string): Generator<Hit> {
  const needle = fold(tidy(wanted.trim()))
  if (!needle) return
  for (let i = 0; i < texts.length; i++) {
    const text = tidy(texts[i] ?? '')
    const folded = fold(text)
    for (let at = folded.indexOf(needle); at >= 0; at = folded.indexOf(needle, at + needle.length)) {
      const end = at + needle.length
      yield {
        page: i + 1,
        before: at > AROUND ? text.slice(at - AROUND, at).replace(CUT_START, '…') : text.slice(0, at),
        match: text.slice(at, end),
        after:
          end + AROUND < text.length ? text.slice(end, end + AROUND).replace(CUT_END, '…') : text.slice(end)
      }
    }
  }
}

export interface Box {
  x: number
  y: number
  w: number
  h: number
}

/** Where the words found stand on their page, in shares of the page. */
export function findBoxes(words: Word[], wanted: string): Box[] {
  const needle = fold(tidy(wanted.trim()))
  if (!needle) return []
  let text = ''
  const starts = words.map(({ word }) => {
    const start = text.length
    text += word.replace(/\s/g, ' ')
    return start
  })
  const folded = fold(text)
  const boxes: Box[] = []
  for (let at = folded.indexOf(needle); at >= 0; at = folded.indexOf(needle, at + needle.length)) {
    words.forEach((word, i) => {
      const box = boxOf(word, at - starts[i], at + needle.length - starts[i])
      if (box) boxes.push(box)
    })
  }
  return boxes
}

/** The part of a word's box that belongs to some of its letters; letters count as equally wide. */
function boxOf({ word, x, y, w, h }: Word, from: number, to: number): Box | null {
  const length = word.trimEnd().length
  const start = Math.max(0, from)
  const end = Math.min(length, to)
  if (start >= end || x === undefined || y === undefined || !w || !h) return null
  return { x: x + (w * start) / length, y, w: (w * (end - start)) / length, h }
}
