import type { PictureFacts } from '@share/moduleTypes/pictureFacts.ts'
import type { Box } from '../pageLayout.ts'
import type { PageScales } from '../pageScales.ts'
import type { PdfFile } from '../pdfium/PdfFile.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import type { Pdfium } from '../pdfium/pdfium.ts'
import type { Sheet } from '../sharing/sheets.ts'
import { loadSharp, resized } from './pixels.ts'
import { type PictureOptions, wantsRedFirst, writePixels } from './writePictures.ts'

export interface DrawOptions extends PictureOptions {
  /** Pixels of the longest side, or a scale for every page. */
  size: { longest: number } | { scales: PageScales }
}

interface Size {
  width: number
  height: number
}

/** A drawing in PDFium's memory, without gaps between its rows. */
interface Picture extends Size {
  start: number
}

const BYTES_A_PIXEL = 3
/** PDFium draws no line thinner than a pixel: small pictures are drawn about as large as this, then reduced. */
const FINE_SIDE = 1440
const BGR = 2
const WHITE = 0xff
const UPRIGHT = 0
const WITH_ANNOTATIONS = 0x01
const AS_RGB = 0x10

/** Kept from page to page: the first touch of fresh memory costs more than drawing a page of text. */
const canvases = new WeakMap<Pdfium, { start: number; size: number }>()

/** Draws every part of a page into its file. A damaged page stays white. Tells whether it could be read. */
export async function drawSheet(page: PdfPage | null, sheet: Sheet, options: DrawOptions, file: PdfFile) {
  const pageSize = page?.size ?? file.pageSize(sheet.page)
  const { size } = options
  const reduction = reductionOf(options)
  const parts = sheet.parts.map(({ number, crop }) => {
    const [width, height] = [pageSize[0] * crop.width, pageSize[1] * crop.height]
    const scale = 'scales' in size ? size.scales[sheet.page] : size.longest / Math.max(width, height)
    const pixels = (side: number) => Math.max(Math.round(side * scale), 1) * reduction
    return { number, crop, width: pixels(width), height: pixels(height) }
  })
  const pictures = onWhiteCanvas(file.pdfium, parts)
  const flags = WITH_ANNOTATIONS | (wantsRedFirst(options) ? AS_RGB : 0)
  if (page) for (const picture of pictures) draw(page, picture.crop, picture, flags)

  const facts: Record<number, PictureFacts> = {}
  for (const picture of pictures) {
    const { start, width, height, number } = picture
    // No copy: PDFium rests until the picture is written.
    const bytes = Buffer.from(file.pdfium.pdfium.HEAPU8.buffer, start, bytesOf(picture))
    const drawn = { bytes, width, height }
    const pixels = reduction > 1 ? await resized(drawn, width / reduction, height / reduction) : drawn
    facts[number] = await writePixels(pixels, number, options)
  }
  return { isReadable: page !== null, facts }
}

const reductionOf = ({ size }: DrawOptions) =>
  'longest' in size ? Math.max(Math.round(FINE_SIDE / size.longest), 1) : 1

/** For the main thread, before others draw: the picture library must not be unloaded with the last of those. */
export function holdLibraries(options: DrawOptions) {
  if (options.thumbnails || wantsRedFirst(options) || reductionOf(options) > 1) loadSharp()
}

const bytesOf = ({ width, height }: Size) => width * height * BYTES_A_PIXEL

/** Gives each part its place, one after the other. */
function onWhiteCanvas<Part extends Size>(pdfium: Pdfium, parts: Part[]): (Part & Picture)[] {
  const { wasmExports } = pdfium.pdfium
  const size = parts.reduce((sum, part) => sum + bytesOf(part), 0)
  let canvas = canvases.get(pdfium)
  if (!canvas || canvas.size < size) {
    if (canvas) wasmExports.free(canvas.start)
    canvases.set(pdfium, (canvas = { start: wasmExports.malloc(size), size }))
  }
  if (!canvas.start) throw new Error('There is not enough memory for a page image.')
  pdfium.pdfium.HEAPU8.fill(WHITE, canvas.start, canvas.start + size)
  let end = canvas.start
  return parts.map((part) => {
    const start = end
    end += bytesOf(part)
    return { ...part, start }
  })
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
