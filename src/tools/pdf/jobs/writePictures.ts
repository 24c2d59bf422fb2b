import type { Sharp } from 'sharp'

/** Pixels of the longest side. */
const THUMBNAIL_SIDE = 480

/** The pictures' files, by the number of their book page. */
type PictureFiles = Record<number, string>

export interface PictureOptions {
  format: 'jpg' | 'png'
  quality: number
  files: PictureFiles
  /** Where a thumbnail of each picture goes, if it is wanted. */
  thumbnails?: PictureFiles
}

/** Writes the picture of a page into its file, and its thumbnail beside it. */
export async function writePictures(open: () => Sharp, number: number, options: PictureOptions) {
  await encode(open(), options).toFile(options.files[number])
  if (!options.thumbnails) return
  const thumbnail = open().resize(THUMBNAIL_SIDE, THUMBNAIL_SIDE, { fit: 'inside' })
  await encode(thumbnail, options).toFile(options.thumbnails[number])
}

/** Settings that take a fraction of the time that the smallest files would. */
const encode = (picture: Sharp, { format, quality }: PictureOptions) =>
  format === 'png' ? picture.png({ compressionLevel: 2 }) : picture.jpeg({ quality, optimiseCoding: false })
