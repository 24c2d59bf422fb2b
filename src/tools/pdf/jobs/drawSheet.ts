import sharp, { type Sharp } from 'sharp'
import type { Box } from '../pageLayout.ts'
import type { PdfFile } from '../pdfium/PdfFile.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import type { Sheet } from '../sharing/sheets.ts'

export interface DrawOptions {
  format: 'jpg' | 'png'
  quality: number
  /** One for each size in which the pages are wanted. */
  series: PictureSeries[]
}

export interface PictureSeries {
  /** Pixels of the longest side, or pixels a point. */
  size: { longest: number } | { scale: number }
  /** The picture's file, by the number of its book page. */
  files: Record<number, string>
}

interface Picture {
  file: string
  pixels: Buffer
  width: number
  height: number
}

const BGR = 2
const WHITE = 0xffffffff
const UPRIGHT = 0
const WITH_ANNOTATIONS = 0x01
const AS_RGB = 0x10

// Each thread has its own core.
sharp.concurrency(1)
sharp.cache(false)

/** Page images take megabytes: fresh memory for each would cost as much time as copying them. */
const pixelMemory: Buffer[] = []

/** Draws every part of a page into its file. A damaged page stays white. Tells whether it could be read. */
export async function drawSheet(page: PdfPage | null, sheet: Sheet, options: DrawOptions, file: PdfFile) {
  const pageSize = page?.size ?? file.pageSize(sheet.page)
  const pictures: Picture[] = []
  for (const { size, files } of options.series) {
    for (const { number, crop } of sheet.parts) {
      pictures.push({ file: files[number], ...draw(page, pageSize, crop, size, pictures.length) })
    }
  }
  for (const { file, pixels, width, height } of pictures) {
    const picture = sharp(pixels, { raw: { width, height, channels: 3 } })
    await encode(picture, options).toFile(file)
  }
  return { isReadable: page !== null }
}

/** Settings that take a fraction of the time that the smallest files would. */
export const encode = (picture: Sharp, { format, quality }: DrawOptions) =>
  format === 'png' ? picture.png({ compressionLevel: 2 }) : picture.jpeg({ quality, optimiseCoding: false })

function draw(
  page: PdfPage | null,
  [pageWidth, pageHeight]: [number, number],
  crop: Box,
  size: PictureSeries['size'],
  memory: number
): Omit<Picture, 'file'> {
  const [cropWidth, cropHeight] = [pageWidth * crop.width, pageHeight * crop.height]
  const scale = 'scale' in size ? size.scale : size.longest / Math.max(cropWidth, cropHeight)
  const width = Math.max(Math.round(cropWidth * scale), 1)
  const height = Math.max(Math.round(cropHeight * scale), 1)

  const length = width * height * 3
  if (!(pixelMemory[memory]?.length >= length)) pixelMemory[memory] = Buffer.allocUnsafeSlow(length)
  const pixels = pixelMemory[memory].subarray(0, length)
  if (!page) return { pixels: pixels.fill(0xff), width, height }

  const { pdfium } = page.file
  const bitmap = pdfium.FPDFBitmap_CreateEx(width, height, BGR, 0, 0)
  if (!bitmap) throw new Error('There is not enough memory for a page image.')
  pdfium.FPDFBitmap_FillRect(bitmap, 0, 0, width, height, WHITE)
  const [fullWidth, fullHeight] = [Math.round(width / crop.width), Math.round(height / crop.height)]
  const [left, top] = [-Math.round(crop.x * fullWidth), -Math.round(crop.y * fullHeight)]
  const place = [left, top, fullWidth, fullHeight, UPRIGHT, WITH_ANNOTATIONS | AS_RGB] as const
  pdfium.FPDF_RenderPageBitmap(bitmap, page.handle, ...place)
  if (page.file.form) pdfium.FPDF_FFLDraw(page.file.form, bitmap, page.handle, ...place)

  // Its rows may be padded.
  const { HEAPU8 } = pdfium.pdfium
  const start = pdfium.FPDFBitmap_GetBuffer(bitmap)
  const stride = pdfium.FPDFBitmap_GetStride(bitmap)
  const row = width * 3
  if (stride === row) pixels.set(HEAPU8.subarray(start, start + length))
  else {
    for (let y = 0; y < height; y++) {
      pixels.set(HEAPU8.subarray(start + y * stride, start + y * stride + row), y * row)
    }
  }
  pdfium.FPDFBitmap_Destroy(bitmap)
  return { pixels, width, height }
}
