import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import type { WrappedPdfiumModule } from '@embedpdf/pdfium'

const UNIT = '/UserUnit'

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
  // Width and height, each a four-byte number.
  const size = memory.wasmExports.malloc(8)
  try {
    if (!pdf || !pdfium.FPDF_GetPageSizeByIndexF(pdf, 0, size)) return null
    // The reader knows nothing of pages that are measured in a multiple of the point.
    const unitAt = bytes.indexOf(UNIT)
    const unit = unitAt < 0 ? 1 : parseFloat(bytes.toString('latin1', unitAt + UNIT.length, unitAt + 32)) || 1
    const [w, h] = [0, 4].map((offset) => Math.floor(memory.getValue(size + offset, 'float') * unit))
    return w && h ? { w, h } : null
  } finally {
    if (pdf) pdfium.FPDF_CloseDocument(pdf)
    memory.wasmExports.free(size)
    memory.wasmExports.free(data)
  }
}
