import { loadScript } from '../loadScript.ts'

/** Draws a zipped one-page PDF, with the reader that only such books need, and returns the picture's address. */
export async function renderPdfPage(file: string): Promise<string> {
  if (!window.drawPdfPage) await loadScript('javascript/pdf.worker.js')
  const picture = await window.drawPdfPage!(file)
  return URL.createObjectURL(picture)
}
