import { hash } from 'node:crypto'
import { copyFile, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { Sharp } from 'sharp'
import { THUMBNAIL_SIDE } from '@share/book/thumbnailSide.ts'

/**
 * Writes a small JPEG of a photo into a folder, where it is named after its content, and gives the name. A picture
 * that can't be read becomes its own thumbnail, under the name that it has as a page.
 */
export async function writeThumbnail(photo: string, pageName: string, folder: string): Promise<string> {
  const thumbnail = await drawThumbnail(photo).catch(() => undefined)
  if (!thumbnail) {
    await copyFile(photo, path.join(folder, pageName))
    return pageName
  }
  const name = `${hash('md5', thumbnail)}.jpg`
  await writeFile(path.join(folder, name), thumbnail)
  return name
}

async function drawThumbnail(photo: string): Promise<Buffer> {
  return (await openPhoto(photo))
    .autoOrient()
    .resize(THUMBNAIL_SIDE, THUMBNAIL_SIDE, { fit: 'inside', withoutEnlargement: true })
    .flatten({ background: 'white' })
    .jpeg()
    .toBuffer()
}

async function openPhoto(place: string): Promise<Sharp> {
  const [{ default: sharp }, photo] = await Promise.all([import('sharp'), readFile(place)])
  // A browser shows what there is of a damaged photo too.
  if (photo.toString('latin1', 0, 2) !== 'BM') return sharp(photo, { failOn: 'none' })
  const { pixels, ...raw } = readBitmap(photo)
  return sharp(pixels, { raw })
}

/** The picture library doesn't read bitmaps. These are the ones that scanners and painting programs write. */
function readBitmap(file: Buffer) {
  const [start, width, signedHeight] = [file.readUInt32LE(10), file.readInt32LE(18), file.readInt32LE(22)]
  const [bits, compression] = [file.readUInt16LE(28), file.readUInt32LE(30)]
  const height = Math.abs(signedHeight)
  const [step, rowSize] = [bits / 8, Math.ceil((width * bits) / 32) * 4]
  if (![24, 32].includes(bits) || compression || start + rowSize * height > file.length)
    throw new Error('This kind of bitmap is not known.')
  const pixels = Buffer.alloc(width * height * 3)
  for (let y = 0, to = 0; y < height; y++) {
    // Rows mostly go from the bottom up, and blue comes first.
    let from = start + rowSize * (signedHeight > 0 ? height - 1 - y : y)
    for (let x = 0; x < width; x++, from += step, to += 3) {
      pixels[to] = file[from + 2]
      pixels[to + 1] = file[from + 1]
      pixels[to + 2] = file[from]
    }
  }
  return { pixels, width, height, channels: 3 as const }
}
