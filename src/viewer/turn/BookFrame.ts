import type { Leaf } from './bend.ts'
import type { Affine, Point } from './geometry.ts'
import type { Side } from '../pages/PageSurface.ts'

/**
 * Where the open book lies on the stage. "Right" is the side after the spine: with the binding at the top it is the
 * lower one.
 */
export interface BookFrame {
  pageWidth: number
  pageHeight: number
  /** The beginning of the spine, in pixels of the stage. */
  spine: Point
  boundAtTop: boolean
}

export const leafOf = ({ pageWidth, pageHeight, boundAtTop }: BookFrame): Leaf =>
  boundAtTop ? { width: pageHeight, height: pageWidth } : { width: pageWidth, height: pageHeight }

/** The upper left corner of the page that lies on a side. */
export function cornerOf({ spine, pageWidth, pageHeight, boundAtTop }: BookFrame, side: Side): Point {
  if (side === 'right') return spine
  return boundAtTop ? { x: spine.x, y: spine.y - pageHeight } : { x: spine.x - pageWidth, y: spine.y }
}

const sign = (side: Side) => (side === 'right' ? 1 : -1)

/** From the measure of a leaf that rests on `side` to the stage. */
export function leafToStage({ spine, boundAtTop }: BookFrame, side: Side): Affine {
  const away = sign(side)
  return boundAtTop
    ? { a: 0, b: away, c: 1, d: 0, e: spine.x, f: spine.y }
    : { a: away, b: 0, c: 0, d: 1, e: spine.x, f: spine.y }
}

export function stageToLeaf({ spine, boundAtTop }: BookFrame, side: Side, { x, y }: Point): Point {
  const away = sign(side)
  return boundAtTop
    ? { x: (y - spine.y) * away, y: x - spine.x }
    : { x: (x - spine.x) * away, y: y - spine.y }
}

/** From the pixels of a page that lies on `side` to the measure of its leaf, which begins at the spine. */
export function pictureToLeaf(
  { pageWidth, pageHeight, boundAtTop }: BookFrame,
  side: Side,
  density: number
): Affine {
  const scale = 1 / density
  const away = sign(side)
  const start = side === 'right' ? 0 : boundAtTop ? pageHeight : pageWidth
  return boundAtTop
    ? { a: 0, b: scale, c: scale * away, d: 0, e: start, f: 0 }
    : { a: scale * away, b: 0, c: 0, d: scale, e: start, f: 0 }
}
