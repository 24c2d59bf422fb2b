import { loadScript } from '../loadScript.ts'

/** Draws a zipped one-page PDF and returns the picture's address. */
export async function renderPdfPage(file: string): Promise<string> {
  if (!window.drawPdfPage) await loadScript('javascript/pdf.js')
  const picture = await window.drawPdfPage!(file)
  return URL.createObjectURL(picture)
}
