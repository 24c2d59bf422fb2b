import sharp from 'sharp'
import type { Box } from '../pageLayout.ts'
import type { PdfFile } from '../pdfium/PdfFile.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import type { Sheet } from '../sharing/sheets.ts'
import { type PictureOptions, writePictures } from './writePictures.ts'

export interface DrawOptions extends PictureOptions {
  /** Pixels of the longest side, or pixels a point. */
  size: { longest: number } | { scale: number }
}

/** A finished drawing in PDFium's memory, without gaps between its rows. */
interface Picture {
  start: number
  width: number
  height: number
}

const BYTES_A_PIXEL = 3
const MOST_PIXELS_A_SIDE = 6000
/** PDFium draws no line thinner than a pixel: small pictures are drawn about as large as this, then reduced. */
const FINE_SIDE = 1440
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
  const reduction = 'longest' in options.size ? Math.max(Math.round(FINE_SIDE / options.size.longest), 1) : 1
  const pictures = sheet.parts.map(({ number, crop }) => ({
    ...draw(file, page, pageSize, crop, options.size, reduction),
    number
  }))
  const { HEAPU8, wasmExports } = file.pdfium.pdfium
  for (const { start, width, height, number } of pictures) {
    // No copy: PDFium rests until the picture is written.
    const pixels = HEAPU8.subarray(start, start + width * height * BYTES_A_PIXEL)
    const open = () => sharp(pixels, { raw: { width, height, channels: BYTES_A_PIXEL } })
    const openReduced = () => open().resize(width / reduction, height / reduction)
    await writePictures(reduction > 1 ? openReduced : open, number, options)
    wasmExports.free(start)
  }
  return { isReadable: page !== null }
}

/** A poster at the resolution of a letter is more than the memory holds, and than a book shows. */
export const limitScale = (scale: number, pageSize: [width: number, height: number]) =>
  Math.min(scale, MOST_PIXELS_A_SIDE / Math.max(...pageSize))

function draw(
  { pdfium, form }: PdfFile,
  page: PdfPage | null,
  [pageWidth, pageHeight]: [number, number],
  crop: Box,
  size: DrawOptions['size'],
  enlargement: number
): Picture {
  const [cropWidth, cropHeight] = [pageWidth * crop.width, pageHeight * crop.height]
  const scale =
    'scale' in size
      ? limitScale(size.scale, [pageWidth, pageHeight])
      : size.longest / Math.max(cropWidth, cropHeight)
  const width = Math.max(Math.round(cropWidth * scale), 1) * enlargement
  const height = Math.max(Math.round(cropHeight * scale), 1) * enlargement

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
