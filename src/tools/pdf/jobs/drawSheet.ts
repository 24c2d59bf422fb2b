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

/** A finished drawing in PDFium's memory, without gaps between its rows. */
interface Picture {
  start: number
  width: number
  height: number
}

const BYTES_A_PIXEL = 3
const MOST_PIXELS_A_SIDE = 6000
const BGR = 2
const WHITE = 0xff
const UPRIGHT = 0
const WITH_ANNOTATIONS = 0x01
const AS_RGB = 0x10

// Each thread has its own core.
sharp.concurrency(1)
sharp.cache(false)

/** Draws every part of a page into its file. A damaged page stays white. Tells whether it could be read. */
export async function drawSheet(page: PdfPage | null, sheet: Sheet, options: DrawOptions, file: PdfFile) {
  const pageSize = page?.size ?? file.pageSize(sheet.page)
  const pictures = options.series.flatMap(({ size, files }) =>
    sheet.parts.map(({ number, crop }) => ({
      ...draw(file, page, pageSize, crop, size),
      path: files[number]
    }))
  )
  const { HEAPU8, wasmExports } = file.pdfium.pdfium
  for (const { start, width, height, path } of pictures) {
    // No copy: PDFium rests until the picture is written.
    const pixels = HEAPU8.subarray(start, start + width * height * BYTES_A_PIXEL)
    await encode(sharp(pixels, { raw: { width, height, channels: BYTES_A_PIXEL } }), options).toFile(path)
    wasmExports.free(start)
  }
  return { isReadable: page !== null }
}

/** A poster at the resolution of a letter is more than the memory holds, and than a book shows. */
export const limitScale = (scale: number, pageSize: [width: number, height: number]) =>
  Math.min(scale, MOST_PIXELS_A_SIDE / Math.max(...pageSize))

/** Settings that take a fraction of the time that the smallest files would. */
export const encode = (picture: Sharp, { format, quality }: DrawOptions) =>
  format === 'png' ? picture.png({ compressionLevel: 2 }) : picture.jpeg({ quality, optimiseCoding: false })

function draw(
  { pdfium, form }: PdfFile,
  page: PdfPage | null,
  [pageWidth, pageHeight]: [number, number],
  crop: Box,
  size: PictureSeries['size']
): Picture {
  const [cropWidth, cropHeight] = [pageWidth * crop.width, pageHeight * crop.height]
  const scale =
    'scale' in size
      ? limitScale(size.scale, [pageWidth, pageHeight])
      : size.longest / Math.max(cropWidth, cropHeight)
  const width = Math.max(Math.round(cropWidth * scale), 1)
  const height = Math.max(Math.round(cropHeight * scale), 1)

  const row = width * BYTES_A_PIXEL
  const start = pdfium.pdfium.wasmExports.malloc(row * height)
  if (!start) throw new Error('There is not enough memory for a page image.')
  pdfium.pdfium.HEAPU8.fill(WHITE, start, start + row * height)
  if (!page) return { start, width, height }

  const bitmap = pdfium.FPDFBitmap_CreateEx(width, height, BGR, start, row)
  const [fullWidth, fullHeight] = [Math.round(width / crop.width), Math.round(height / crop.height)]
  const [left, top] = [-Math.round(crop.x * fullWidth), -Math.round(crop.y * fullHeight)]
  const place = [left, top, fullWidth, fullHeight, UPRIGHT, WITH_ANNOTATIONS | AS_RGB] as const
  pdfium.FPDF_RenderPageBitmap(bitmap, page.handle, ...place)
  if (form) pdfium.FPDF_FFLDraw(form, bitmap, page.handle, ...place)
  pdfium.FPDFBitmap_Destroy(bitmap)
  return { start, width, height }
}
