import { parentPort, workerData } from 'node:worker_threads'
import { PdfFile } from '../pdfium/PdfFile.ts'
import { startPdfium } from '../pdfium/pdfium.ts'
import { type Job, JOBS, type Work } from './jobs.ts'
import type { Sheet } from './sheets.ts'

/** What a thread is given. The place of the next sheet is shared: whoever is free takes it. */
export interface ThreadData {
  work: Work
  sheets: Sheet[]
  code: WebAssembly.Module
  next: SharedArrayBuffer
}

export async function serveThread() {
  const { work, sheets, code, next } = workerData as ThreadData
  const place = new Int32Array(next)
  const job = JOBS[work.job] as Job<Work['options'], unknown>
  const open = async () => PdfFile.open(await startPdfium(code), work.source.pdf, work.source.password)

  let file = await open()
  for (;;) {
    const sheet = sheets[Atomics.add(place, 0, 1)]
    if (!sheet) return
    let result
    try {
      result = await file.withPage(sheet.page, (page) => job(page, sheet, work.options, file))
    } catch (error) {
      // The page has brought PDFium down, and its memory can't be trusted any more.
      if (!(error instanceof WebAssembly.RuntimeError)) throw error
      file = await open()
      result = await job(null, sheet, work.options, file)
    }
    parentPort!.postMessage(result)
  }
}
