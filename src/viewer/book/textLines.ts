import type { Word } from './PageTexts.ts'

export interface TextLine {
  text: string
  x: number
  y: number
  width: number
  height: number
}

/** Words with boxes, gathered to lines. A new one begins where the text breaks or the next word lies elsewhere. */
export function textLines(words: Word[]): TextLine[] {
  const lines: TextLine[] = []
  let isEnded = true
  for (const { word, x, y, w, h } of words) {
    if (x === undefined || y === undefined || !w || !h) continue
    const line = lines.at(-1)
    const follows =
      line &&
      !isEnded &&
      Math.abs(y + h / 2 - line.y - line.height / 2) < line.height / 2 &&
      x >= line.x + line.width - h
    // A wide gap is a gutter between columns.
    if (line && follows && x - line.x - line.width < 3 * h) {
      const top = Math.min(y, line.y)
      line.height = Math.max(y + h, line.y + line.height) - top
      line.y = top
      line.width = Math.max(line.width, x + w - line.x)
      line.text += word
    } else lines.push({ text: word, x, y, width: w, height: h })
    isEnded = word.endsWith('\n')
  }
  return lines.map((line) => ({ ...line, text: line.text.trimEnd() }))
}
