import sharp from 'sharp'
import type { PictureFacts } from '@share/moduleTypes/pictureFacts.ts'
import type { Box } from '../pageLayout.ts'
import type { PageScales } from '../pageScales.ts'
import type { PdfFile } from '../pdfium/PdfFile.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import type { Sheet } from '../sharing/sheets.ts'
import { openPixels, type PictureOptions, writePictures, writePixels } from './writePictures.ts'

export interface DrawOptions extends PictureOptions {
  /** Pixels of the longest side, or a scale for every page. */
  size: { longest: number } | { scales: PageScales }
}

/** A finished drawing in PDFium's memory, without gaps between its rows. */
interface Picture {
  start: number
  width: number
  height: number
}

const BYTES_A_PIXEL = 3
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
  const { size } = options
  const reduction = 'longest' in size ? Math.max(Math.round(FINE_SIDE / size.longest), 1) : 1
  const pictures = sheet.parts.map(({ number, crop }) => {
    const [width, height] = [pageSize[0] * crop.width, pageSize[1] * crop.height]
    const scale = 'scales' in size ? size.scales[sheet.page] : size.longest / Math.max(width, height)
    const pixels = (side: number) => Math.max(Math.round(side * scale), 1) * reduction
    return { ...draw(file, page, crop, pixels(width), pixels(height)), number }
  })
  const { HEAPU8, wasmExports } = file.pdfium.pdfium
  const facts: Record<number, PictureFacts> = {}
  for (const { start, width, height, number } of pictures) {
    // No copy: PDFium rests until the picture is written.
    const pixels = { bytes: Buffer.from(HEAPU8.buffer, start, width * height * BYTES_A_PIXEL), width, height }
    const openReduced = () => openPixels(pixels).resize(width / reduction, height / reduction)
    facts[number] = await (reduction > 1
      ? writePictures(openReduced, number, options)
      : writePixels(pixels, number, options))
    wasmExports.free(start)
  }
  return { isReadable: page !== null, facts }
}

function draw(
  { pdfium, form }: PdfFile,
  page: PdfPage | null,
  crop: Box,
  width: number,
  height: number
): Picture {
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
  pdfium.FPDF_FFLDraw(form, bitmap, page.handle, ...place)
  pdfium.FPDFBitmap_Destroy(bitmap)
  return { start, width, height }
}
