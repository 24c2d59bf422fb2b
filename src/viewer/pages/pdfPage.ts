import { loadScript } from '../loadScript.ts'

/** Draws a zipped one-page PDF and returns the picture's address. */
export async function renderPdfPage(file: string): Promise<string> {
  if (!window.drawPdfPage) await loadScript('javascript/pdf.js')
  const canvas = await window.drawPdfPage!(file)
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve))
  canvas.width = canvas.height = 0
  if (!picture) throw new Error(`${file} can't be drawn.`)
  return URL.createObjectURL(picture)
}
