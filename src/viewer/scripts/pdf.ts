/** pdf.js: draws pages that are stored as zipped one-page PDFs. The reader itself is large and comes with the first one. */
import { loadOnce } from '../loadScript.ts'

/** The page's shell puts the reader's place here, as PDF libraries have it. The reader replaces the global itself. */
const options = { workerSrc: 'javascript/pdf.worker.js' }
window.pdfjsLib ??= { GlobalWorkerOptions: options }

// A quick viewer fetches this script before the shell does. Two readers would give their fonts the same names.
window.drawPdfPage ??= async (file, longSide, hasBegun) => {
  await loadOnce(options.workerSrc)
  return window.pdfEngine!.draw(file, options.workerSrc, longSide, hasBegun)
}
