import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import type { WrappedPdfiumModule } from '@embedpdf/pdfium'

let reader: Promise<WrappedPdfiumModule> | undefined

async function loadReader() {
  const { init } = await import('@embedpdf/pdfium')
  const wasmBinary = await readFile(createRequire(import.meta.url).resolve('@embedpdf/pdfium/pdfium.wasm'))
  const pdfium = await init({ wasmBinary: new Uint8Array(wasmBinary).buffer })
  pdfium.PDFiumExt_Init()
  return pdfium
}

/** Width and height of a PDF's first page in whole points; nothing when the PDF can't be read. */
export async function firstPageSize(pdfPath: string): Promise<{ w: number; h: number } | null> {
  const pdfium = await (reader ??= loadReader())
  const memory = pdfium.pdfium as typeof pdfium.pdfium & { HEAPU8: Uint8Array }
  const bytes = await readFile(pdfPath)
  const data = memory.wasmExports.malloc(bytes.length)
  memory.HEAPU8.set(bytes, data)
  const pdf = pdfium.FPDF_LoadMemDocument(data, bytes.length, '')
  const page = pdf && pdfium.FPDF_LoadPage(pdf, 0)
  // Left, bottom, right and top, each a four-byte number.
  const box = memory.wasmExports.malloc(16)
  try {
    if (!page || !pdfium.FPDFPage_GetMediaBox(page, box, box + 4, box + 8, box + 12)) return null
    const [left, bottom, right, top] = [0, 4, 8, 12].map((offset) => memory.getValue(box + offset, 'float'))
    return { w: Math.floor(right - left), h: Math.floor(top - bottom) }
  } finally {
    if (page) pdfium.FPDF_ClosePage(page)
    if (pdf) pdfium.FPDF_CloseDocument(pdf)
    memory.wasmExports.free(box)
    memory.wasmExports.free(data)
  }
}
