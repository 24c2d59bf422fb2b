/** pdf.js: draws pages that are stored as zipped one-page PDFs. The reader itself is large and comes with the first one. */
import { loadScript } from '../loadScript.ts'

/** The page's shell puts the reader's place here, as PDF libraries have it. */
window.pdfjsLib = { GlobalWorkerOptions: { workerSrc: 'javascript/pdf.worker.js' } }

let engine: Promise<void> | null = null

window.drawPdfPage = async (file) => {
  const { workerSrc } = window.pdfjsLib!.GlobalWorkerOptions
  engine ??= loadScript(workerSrc)
  await engine
  return window.pdfEngine!.draw(file, workerSrc)
}
