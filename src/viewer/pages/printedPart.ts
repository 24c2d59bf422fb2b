import type { Extent } from '@share/drawing/fitPage.ts'
import type { Point } from '../turn/geometry.ts'

/** In shares of a page. */
export type Part = Point & Extent

/** Fine enough for single lines of text, and read at once. */
const SAMPLE = { width: 200, height: 300 }
/** What scans and pictures differ by from one point of bare paper to the next, of 255. */
const NOISE = 16

/**
 * The part of a page that isn't bare paper. Paper has the same colour from one row to the next, though the fold shades it
 * across and its round corners are clear.
 */
export function printedPart(page: HTMLCanvasElement): Part | null {
  const { width, height } = SAMPLE
  const canvas = Object.assign(document.createElement('canvas'), SAMPLE)
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  let points: Uint8ClampedArray
  try {
    context.drawImage(page, 0, 0, width, height)
    points = context.getImageData(0, 0, width, height).data
  } catch {
    // By file address, browsers let nobody read what a canvas shows.
    return null
  }
  const row = width * 4
  const differs = (at: number) => {
    if (points[at + 3] < 255 || points[at + 3 - row] < 255) return false
    for (let colour = at; colour < at + 3; colour++)
      if (Math.abs(points[colour] - points[colour - row]) > NOISE) return true
    return false
  }
  let [left, top, right, bottom] = [width, height, 0, 0]
  for (let y = 1; y < height; y++)
    for (let x = 0; x < width; x++) {
      if (!differs(y * row + x * 4)) continue
      left = Math.min(left, x)
      right = Math.max(right, x + 1)
      top = Math.min(top, y)
      bottom = Math.max(bottom, y)
    }
  if (!right) return null
  return { x: left / width, y: top / height, width: (right - left) / width, height: (bottom - top) / height }
}
