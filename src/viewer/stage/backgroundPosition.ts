import type { Extent } from '@share/drawing/fitPage.ts'

export const BACKGROUND_POSITIONS = ['Stretch', 'Fill', 'Fit', 'Tile'] as const
type Position = (typeof BACKGROUND_POSITIONS)[number]

/** What is longer than this many times its width is no picture but a strip of colours, which is meant to be stretched. */
const LONGEST_PICTURE = 4
const MOST_DISTORTION = 1.6

const unevenness = (ratio: number) => Math.max(ratio, 1 / ratio)

/** A wide picture would lose its shape on an upright phone, so it fills the window instead. */
export function fittingPosition(chosen: Position, picture: Extent, window: Extent): Position {
  const shape = picture.width / picture.height
  const isDistorted =
    unevenness(shape) <= LONGEST_PICTURE &&
    unevenness((shape * window.height) / window.width) > MOST_DISTORTION
  return chosen === 'Stretch' && isDistorted ? 'Fill' : chosen
}
