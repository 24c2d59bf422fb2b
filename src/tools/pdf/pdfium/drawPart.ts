import type { Box } from '../pageLayout.ts'
import { BYTES_A_PIXEL, type Picture } from '../resizing/Canvas.ts'
import type { PdfPage } from './PdfPage.ts'

const BGR = 2
const UPRIGHT = 0
const WITH_ANNOTATIONS = 0x01
const AS_RGB = 0x10

/** Draws a part of a page as readers show it, so that it fills the picture. */
export function drawPart(
  page: PdfPage,
  crop: Box,
  { start, width, height }: Picture,
  { isRedFirst = false, hasNotes = true } = {}
) {
  const { pdfium, form } = page.file
  const bitmap = pdfium.FPDFBitmap_CreateEx(width, height, BGR, start, width * BYTES_A_PIXEL)
  const [fullWidth, fullHeight] = [Math.round(width / crop.width), Math.round(height / crop.height)]
  const [left, top] = [-Math.round(crop.x * fullWidth), -Math.round(crop.y * fullHeight)]
  const flags = (hasNotes ? WITH_ANNOTATIONS : 0) | (isRedFirst ? AS_RGB : 0)
  const place = [left, top, fullWidth, fullHeight, UPRIGHT, flags] as const
  pdfium.FPDF_RenderPageBitmap(bitmap, page.handle, ...place)
  pdfium.FPDF_FFLDraw(form, bitmap, page.handle, ...place)
  pdfium.FPDFBitmap_Destroy(bitmap)
}
