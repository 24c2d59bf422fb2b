import { bufferSize, compressSync, FORMAT_BGR, SAMP_420 } from '@julusian/jpeg-turbo'
import { BYTES_A_PIXEL, type Size } from '../resizing/Canvas.ts'

/** JPEG packs squares of this side. */
const SQUARE = 16
const STRIP_HEIGHT = 3 * SQUARE

const MARKER = 0xff
const FRAME = 0xc0
const FIRST_RESTART = 0xd0
const END = 0xd9
const SCAN = 0xda
const RESTART_INTERVAL = 0xdd

/** Kept from page to page: fresh memory costs more than the packing. */
let room = Buffer.alloc(0)
let white = Buffer.alloc(0)

/**
 * Packs pixels with blue first. A third of a usual page is white from edge to edge, so it is packed in strips that the
 * format lets follow each other, and all white ones are packed once. The file shows what it would show packed whole.
 */
export function toJpeg(pixels: Buffer, { width, height }: Size, quality: number): Buffer {
  const rowSize = width * BYTES_A_PIXEL
  const stripSize = rowSize * STRIP_HEIGHT
  if (white.length !== stripSize) white = Buffer.alloc(stripSize, 0xff)
  const pack = (strip: Buffer) => {
    const options = {
      width,
      height: strip.length / rowSize,
      format: FORMAT_BGR,
      subsampling: SAMP_420,
      quality
    }
    if (room.length < bufferSize(options)) room = Buffer.allocUnsafe(bufferSize(options))
    return split(Buffer.from(compressSync(strip, room, options)))
  }

  const packedWhite = pack(white)
  const pieces: Uint8Array[] = [headerFor(packedWhite.header, width, height)]
  const strips = Math.ceil(height / STRIP_HEIGHT)
  for (let index = 0; index < strips; index++) {
    const strip = pixels.subarray(index * stripSize, (index + 1) * stripSize)
    const next = index === strips - 1 ? END : FIRST_RESTART + (index % 8)
    pieces.push((strip.equals(white) ? packedWhite : pack(strip)).data, Uint8Array.of(MARKER, next))
  }
  return Buffer.concat(pieces)
}

function split(jpeg: Buffer) {
  const dataStart = after(jpeg, placeOf(jpeg, SCAN))
  return { header: jpeg.subarray(0, dataStart), data: jpeg.subarray(dataStart, -2) }
}

/** A strip's header, made that of the whole picture. */
function headerFor(header: Buffer, width: number, height: number) {
  header.writeUInt16BE(height, placeOf(header, FRAME) + 5)
  const squares = Math.ceil(width / SQUARE) * (STRIP_HEIGHT / SQUARE)
  const interval = Uint8Array.of(MARKER, RESTART_INTERVAL, 0, 4, squares >> 8, squares & 0xff)
  const scan = placeOf(header, SCAN)
  return Buffer.concat([header.subarray(0, scan), interval, header.subarray(scan)])
}

/** After a file's first two bytes, each part of its header has a marker, its kind and its length. */
function placeOf(jpeg: Buffer, kind: number) {
  let place = 2
  while (jpeg[place + 1] !== kind) place = after(jpeg, place)
  return place
}

const after = (jpeg: Buffer, place: number) => place + 2 + jpeg.readUInt16BE(place + 2)
