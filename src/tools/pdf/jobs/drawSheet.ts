import type { PictureFacts } from '@share/moduleTypes/pictureFacts.ts'
import type { Box } from '../pageLayout.ts'
import type { PageScales } from '../pageScales.ts'
import type { PdfFile } from '../pdfium/PdfFile.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import { BYTES_A_PIXEL, Canvas, type Picture } from '../resizing/Canvas.ts'
import type { Sheet } from '../sharing/sheets.ts'
import { loadSharp } from './pictureLibrary.ts'
import { type PictureOptions, wantsRedFirst, writePixels } from './writePictures.ts'

export interface DrawOptions extends PictureOptions {
  /** Pixels of the longest side, or a scale for every page. */
  size: { longest: number } | { scales: PageScales }
}

/** PDFium draws no line thinner than a pixel: small pictures are drawn about as large as this, then reduced. */
const FINE_SIDE = 1440
const BGR = 2
const UPRIGHT = 0
const WITH_ANNOTATIONS = 0x01
const AS_RGB = 0x10

/** Draws every part of a page into its file. A damaged page stays white. Tells whether it could be read. */
export async function drawSheet(page: PdfPage | null, sheet: Sheet, options: DrawOptions, file: PdfFile) {
  const pageSize = page?.size ?? file.pageSize(sheet.page)
  const { size } = options
  const reduction = 'longest' in size ? Math.max(Math.round(FINE_SIDE / size.longest), 1) : 1
  const parts = sheet.parts.map(({ number, crop }) => {
    const [width, height] = [pageSize[0] * crop.width, pageSize[1] * crop.height]
    const scale = 'scales' in size ? size.scales[sheet.page] : size.longest / Math.max(width, height)
    const pixels = (side: number) => Math.max(Math.round(side * scale), 1) * reduction
    return { number, crop, width: pixels(width), height: pixels(height) }
  })
  const canvas = Canvas.of(file.pdfium)
  const pictures = canvas.whitePictures(parts)
  const flags = WITH_ANNOTATIONS | (wantsRedFirst(options) ? AS_RGB : 0)
  if (page) for (const [index, { crop }] of parts.entries()) draw(page, crop, pictures[index], flags)

  const facts: Record<number, PictureFacts> = {}
  for (const [index, { number, width, height }] of parts.entries()) {
    const reduced = { width: width / reduction, height: height / reduction }
    const picture = reduction > 1 ? canvas.resized(pictures[index], reduced) : pictures[index]
    facts[number] = await writePixels(canvas, picture, number, options)
  }
  return { isReadable: page !== null, facts }
}

/** For the main thread, before others draw: the picture library must not be unloaded with the last of those. */
export function holdLibraries(options: DrawOptions) {
  if (wantsRedFirst(options)) loadSharp()
}

function draw(page: PdfPage, crop: Box, { start, width, height }: Picture, flags: number) {
  const { pdfium, form } = page.file
  const bitmap = pdfium.FPDFBitmap_CreateEx(width, height, BGR, start, width * BYTES_A_PIXEL)
  const [fullWidth, fullHeight] = [Math.round(width / crop.width), Math.round(height / crop.height)]
  const [left, top] = [-Math.round(crop.x * fullWidth), -Math.round(crop.y * fullHeight)]
  const place = [left, top, fullWidth, fullHeight, UPRIGHT, flags] as const
  pdfium.FPDF_RenderPageBitmap(bitmap, page.handle, ...place)
  pdfium.FPDF_FFLDraw(form, bitmap, page.handle, ...place)
  pdfium.FPDFBitmap_Destroy(bitmap)
}
