import { LINE_END, type Mend, NARROWEST } from './Letter.ts'

/** PDFium puts very large letters right above a line, as a chapter's number, in the midst of the line's words. */
export const liftHeadings: Mend = {
  sign: /\S/,
  mend(letters, { squareOf }) {
    const mended = [...letters]
    let last = -1
    for (let place = 0; place < mended.length; place++) {
      const { text, box, index } = mended[place]
      if (!box) continue
      const before = mended[last]?.box
      const start = last + 1
      last = place
      if (!before || box.height < LARGE * before.height || !/[\p{L}\p{N}]/u.test(text)) continue
      const end = mended.findIndex(
        (letter, at) => at > place && letter.box && LARGE * letter.box.height < box.height
      )
      const after = mended[end]?.box
      const square = squareOf(index)
      const isAbove = square && square.y + square.height < before.y + before.height / 2
      if (!after || !isAbove || Math.abs(after.y - before.y) > before.height / 2) continue

      const hasRoom = after.x - before.x - before.width > NARROWEST * before.height
      const heading = mended.splice(start, end - start, ...(hasRoom ? [LINE_END] : []))
      const lineStart = mended.findLastIndex(({ text }, at) => at < start && text === '\n') + 1
      mended.splice(lineStart, 0, ...heading, LINE_START)
      // The letter before stands here now.
      last = place = end
    }
    return mended
  }
}

const LARGE = 4
/** So that the heading's next word follows this one. */
const LINE_START = { ...LINE_END, text: '\n' }
