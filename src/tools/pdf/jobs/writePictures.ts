import { hash } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import { bufferSize, compressSync, FORMAT_RGB, SAMP_420 } from '@julusian/jpeg-turbo'
import sharp, { type Sharp } from 'sharp'
import type { PictureFacts } from '@share/moduleTypes/pictureFacts.ts'

/** Pixels of the longest side. */
export const THUMBNAIL_SIDE = 480

/** The pictures' files, by the number of their book page. */
type PictureFiles = Record<number, string>

export interface PictureOptions {
  format: 'jpg' | 'png'
  quality: number
  files: PictureFiles
  /** Where a thumbnail of each picture goes, if it is wanted. */
  thumbnails?: PictureFiles
}

/** Three bytes a pixel, without gaps between the rows. */
export interface Pixels {
  bytes: Buffer
  width: number
  height: number
}

export const openPixels = ({ bytes, width, height }: Pixels) =>
  sharp(bytes, { raw: { width, height, channels: 3 } })

/** Writes the picture of a page into its file, and its thumbnail beside it. */
export async function writePictures(
  open: () => Sharp,
  number: number,
  options: PictureOptions
): Promise<PictureFacts> {
  const { data, info } = await encode(open(), options).toBuffer({ resolveWithObject: true })
  const digest = write(options.files[number], data)
  return {
    width: info.width,
    height: info.height,
    digest,
    thumbDigest: await writeThumbnail(open, number, options)
  }
}

/** Kept from page to page: fresh memory costs more than the packing. */
let jpegRoom = Buffer.alloc(0)

/** The same for a picture that lies ready in memory, which the JPEG library by itself packs in half the time. */
export async function writePixels(
  pixels: Pixels,
  number: number,
  options: PictureOptions
): Promise<PictureFacts> {
  const open = () => openPixels(pixels)
  if (options.format !== 'jpg') return writePictures(open, number, options)
  const { bytes, width, height } = pixels
  const jpeg = { width, height, format: FORMAT_RGB, subsampling: SAMP_420, quality: options.quality }
  if (jpegRoom.length < bufferSize(jpeg)) jpegRoom = Buffer.allocUnsafe(bufferSize(jpeg))
  const digest = write(options.files[number], compressSync(bytes, jpegRoom, jpeg))
  return { width, height, digest, thumbDigest: await writeThumbnail(open, number, options) }
}

async function writeThumbnail(open: () => Sharp, number: number, options: PictureOptions) {
  if (!options.thumbnails) return
  const thumbnail = open().resize(THUMBNAIL_SIDE, THUMBNAIL_SIDE, { fit: 'inside' })
  return write(options.thumbnails[number], await encode(thumbnail, options).toBuffer())
}

/** Gives the digest of what it has written. */
function write(file: string, content: Buffer) {
  writeFileSync(file, content)
  return hash('md5', content)
}

/** Settings that take a fraction of the time that the smallest files would. */
const encode = (picture: Sharp, { format, quality }: PictureOptions) =>
  format === 'png' ? picture.png({ compressionLevel: 2 }) : picture.jpeg({ quality, optimiseCoding: false })
