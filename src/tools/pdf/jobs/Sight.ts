import { type Box, WHOLE_PAGE } from '../pageLayout.ts'
import { drawPart } from '../pdfium/drawPart.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import { forEachPiece, TEXT } from '../pdfium/pieces.ts'
import { BYTES_A_PIXEL, Canvas, type Picture } from '../resizing/Canvas.ts'
import { mayHideText } from './mayHideText.ts'
import { type PageText, unite } from './PageText.ts'
import { type Letter, lettersOf } from './words/Letter.ts'

/** Pixels of the longest side of the pictures that are compared. */
const SIDE = 1000
/** Differences of brightness: nobody sees the first, and scanned paper is full of the second. */
const [UNSEEN, NOISE] = [2, 16]
/** The least brightness of scanned paper. */
const PAPER = 0xc0

type PlacedLetter = Letter & { box: Box }

/**
 * Tells which words can be seen on a page. Those under a bar or a picture, or in the colour of their ground, must not
 * come out by a search.
 */
export class Sight {
  private readonly canvas: Canvas
  private mayHide?: boolean
  private drawn?: { page: Picture; withoutText: Picture }
  private textIsHidden?: boolean

  constructor(
    private readonly page: PdfPage,
    private readonly text: PageText
  ) {
    this.canvas = Canvas.of(page.file.pdfium)
  }

  isSeen(word: Letter[]): boolean {
    if (!(this.mayHide ??= mayHideText(this.page))) return true
    const letters = word.filter(isPlacedLetter)
    if (this.areSeen(letters)) return true
    // What was read from a scan isn't seen either, but lies over or under the picture of its words.
    const isRead = letters.every(({ index }) => this.text.isInvisible(index)) || this.isScan()
    return isRead && this.hasPicture(word.flatMap(({ box }) => box ?? []).reduce(unite))
  }

  /** Most of them: the comma behind a name may lie beside the bar. Words without letters tell nothing. */
  private areSeen(letters: PlacedLetter[]) {
    const { page, withoutText } = (this.drawn ??= this.draw())
    const differs = (box: Box) => {
      const [bytes, ground] = [page, withoutText].map((picture) => this.canvas.bytes(picture))
      return someByte(page, box, (at) => Math.abs(bytes[at] - ground[at]) > UNSEEN)
    }
    const isSeen = ({ index, box }: PlacedLetter) => {
      if (differs(middleOf(box))) return true
      // Signs may lie far from the room that their font gives them.
      const ink = this.text.inkOf(index)
      return ink !== null && differs(ink)
    }
    return 2 * letters.filter(isSeen).length >= letters.length
  }

  private isScan() {
    return (this.textIsHidden ??= !this.areSeen(lettersOf(this.text).filter(isPlacedLetter)))
  }

  /** Scans are read a little beside their words, but a bar shows by its colour. */
  private hasPicture(box: Box) {
    const { withoutText } = (this.drawn ??= this.draw())
    const bytes = this.canvas.bytes(withoutText)
    const isUneven = (area: Box) => {
      let first = -1
      return someByte(withoutText, area, (at) => {
        if (first < 0) first = at
        return Math.abs(bytes[at] - bytes[first + ((at - first) % BYTES_A_PIXEL)]) > NOISE
      })
    }
    const core = partOf(box, 0.1, 0.5, 0.8, 0.3)
    const isPaper = !someByte(withoutText, core, (at) => bytes[at] < PAPER)
    return isUneven(isPaper ? middleOf(box) : core)
  }

  private draw() {
    const [width, height] = this.page.size.map((side) =>
      Math.ceil((side * SIDE) / Math.max(...this.page.size))
    )
    const size = { width, height }
    const [page, withoutText] = this.canvas.whitePictures([size, size])
    drawPart(this.page, WHOLE_PAGE, page)
    this.showTexts(false)
    drawPart(this.page, WHOLE_PAGE, withoutText)
    this.showTexts(true)
    return { page, withoutText }
  }

  private showTexts(areShown: boolean) {
    forEachPiece(this.page, (piece, type) => {
      if (type === TEXT) this.page.file.pdfium.FPDFPageObj_SetIsActive(piece, areShown)
    })
  }
}

const isPlacedLetter = (letter: Letter): letter is PlacedLetter =>
  letter.box !== null && /[\p{L}\p{N}]/u.test(letter.text)

const partOf = (box: Box, x: number, y: number, width: number, height: number): Box => ({
  x: box.x + x * box.width,
  y: box.y + y * box.height,
  width: width * box.width,
  height: height * box.height
})

/** The edges may hold something of the lines above and below, or lie beside a bar. */
const middleOf = (box: Box) => partOf(box, 0.1, 0.2, 0.8, 0.65)

/** Whether one of a picture's bytes within a box passes the test. */
function someByte({ width, height }: Picture, box: Box, test: (at: number) => boolean) {
  const pixels = (start: number, length: number, all: number) => {
    const first = Math.min(Math.max(Math.floor(start * all), 0), all - 1)
    return [first, Math.min(Math.max(Math.ceil((start + length) * all), first + 1), all)]
  }
  const [left, right] = pixels(box.x, box.width, width)
  const [top, bottom] = pixels(box.y, box.height, height)
  for (let row = top; row < bottom; row++)
    for (let at = (row * width + left) * BYTES_A_PIXEL; at < (row * width + right) * BYTES_A_PIXEL; at++)
      if (test(at)) return true
  return false
}
