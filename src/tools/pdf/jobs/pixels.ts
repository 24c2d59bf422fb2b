import { createRequire } from 'node:module'
import type Sharp from 'sharp'

/** Pixels of the longest side. */
export const THUMBNAIL_SIDE = 480

/** Three bytes a pixel, without gaps between the rows. */
export interface Pixels {
  bytes: Buffer
  width: number
  height: number
}

let library: typeof Sharp | undefined

/** Loaded when wanted: it takes as long as three pages. */
export function loadSharp() {
  if (library) return library
  library = createRequire(__filename)('sharp') as typeof Sharp
  // Each thread has its own core.
  library.concurrency(1)
  library.cache(false)
  return library
}

export const openPixels = ({ bytes, width, height }: Pixels) =>
  loadSharp()(bytes, { raw: { width, height, channels: 3 } })

/** As large as fits into the given sides. */
export async function resized(pixels: Pixels, width: number, height: number): Promise<Pixels> {
  const picture = openPixels(pixels).resize(width, height, { fit: 'inside' })
  const { data, info } = await picture.raw().toBuffer({ resolveWithObject: true })
  return { bytes: data, width: info.width, height: info.height }
}
