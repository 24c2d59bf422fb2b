import path from 'node:path'
import { hideLayers, type Layers } from '../layers/layers.ts'
import type { Box } from '../pageLayout.ts'
import type { PdfFile } from '../pdfium/PdfFile.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import { withMemory } from '../pdfium/pdfium.ts'
import { saveDocument } from '../pdfium/saveDocument.ts'
import type { Sheet } from '../sharing/sheets.ts'

interface SplitOptions {
  folder: string
  layers: Layers
}

/** Writes each part of a page as a PDF of its own, named by the number of its book page. A damaged page is empty. */
export function splitOff(
  page: PdfPage | null,
  sheet: Sheet,
  { folder, layers }: SplitOptions,
  file: PdfFile
) {
  const { pdfium } = file
  for (const { number, crop } of sheet.parts) {
    const single = pdfium.FPDF_CreateNewDocument()
    if (page) copyPart(page, sheet.page, crop, single)
    else pdfium.FPDF_ClosePage(pdfium.FPDFPage_New(single, 0, ...file.pageSize(sheet.page)))
    const target = path.join(folder, `${number}.pdf`)
    saveDocument(pdfium, single, target)
    hideLayers(target, layers)
    pdfium.FPDF_CloseDocument(single)
  }
}

/** Upright, and no larger than what it shows: readers of the part go by its media box. */
function copyPart(page: PdfPage, index: number, crop: Box, target: number) {
  const { pdfium, handle } = page.file
  withMemory(pdfium, 4, (at) => {
    pdfium.pdfium.setValue(at, index, 'i32')
    if (!pdfium.FPDF_ImportPagesByIndex(target, handle, at, 1, 0))
      throw new Error(`Page ${index + 1} can't be copied.`)
  })
  mergeAnnotations(page, target)

  const copy = pdfium.FPDF_LoadPage(target, 0)
  const [width, height] = [page.size[0] * crop.width, page.size[1] * crop.height]
  const matrix = page.matrixTo(crop)
  withMemory(pdfium, 40, (at) => {
    pdfium.pdfium.HEAPF32.set([...matrix, 0, height, width, 0], at >> 2)
    pdfium.FPDFPage_TransFormWithClip(copy, at, at + 24)
  })
  pdfium.FPDFPage_SetRotation(copy, 0)
  pdfium.FPDFPage_SetMediaBox(copy, 0, 0, width, height)
  pdfium.FPDFPage_SetCropBox(copy, 0, 0, width, height)
  pdfium.FPDF_ClosePage(copy)
}

/** Notes and form fields become part of the page's drawing, as they would get lost or move otherwise. */
function mergeAnnotations({ file: { pdfium } }: PdfPage, document: number) {
  const forDisplay = 0
  const page = pdfium.FPDF_LoadPage(document, 0)
  pdfium.FPDFPage_Flatten(page, forDisplay)
  pdfium.FPDF_ClosePage(page)
}
