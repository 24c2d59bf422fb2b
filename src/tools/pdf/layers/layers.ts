import { rmSync } from 'node:fs'
import { PdfFile } from '../pdfium/PdfFile.ts'
import { compilePdfium, startPdfium } from '../pdfium/pdfium.ts'
import { saveDocument } from '../pdfium/saveDocument.ts'
import { referencesIn, WrittenPdf } from './WrittenPdf.ts'

/** The names of a PDF's layers, written as they stand in the file. */
export interface Layers {
  shown: string[]
  hidden: string[]
}

/**
 * Pages that are copied take their layers along, but not whether these are shown. PDFium tells that only by writing it
 * down, for which it needs room beside `place`.
 */
export async function readLayers(pdf: string, password: string, place: string): Promise<Layers> {
  const scratch = `${place}.layers`
  try {
    const pdfium = await startPdfium(await compilePdfium())
    const file = PdfFile.open(pdfium, pdf, password)
    // Without its pages little is left to write.
    for (let page = file.pageCount - 1; page >= 0; page--) pdfium.FPDFPage_Delete(file.handle, page)
    saveDocument(pdfium, file.handle, scratch)
    file.close()
    return layersOf(scratch)
  } catch {
    // A damaged file may still give its pages, with all layers in sight.
    return { shown: [], hidden: [] }
  } finally {
    rmSync(scratch, { force: true })
  }
}

function layersOf(path: string): Layers {
  const pdf = new WrittenPdf(path)
  const properties = pdf.value(pdf.object(pdf.root), 'OCProperties')
  const state = pdf.value(properties, 'D')
  const listed = (text: string, key: string) => referencesIn(pdf.value(text, key))
  const isHidden = /\/BaseState\s*\/OFF/.test(state)
    ? (layer: number) => !listed(state, 'ON').includes(layer)
    : (layer: number) => listed(state, 'OFF').includes(layer)
  const layers: Layers = { shown: [], hidden: [] }
  for (const layer of listed(properties, 'OCGs')) {
    layers[isHidden(layer) ? 'hidden' : 'shown'].push(nameOf(pdf.object(layer)))
  }
  pdf.close()
  return layers
}

/** Hides the layers of a copy that are hidden in its source; one of two with the same name stays in sight. */
export function hideLayers(path: string, { shown, hidden }: Layers) {
  if (!hidden.length) return
  const pdf = new WrittenPdf(path)
  const layers = pdf.numbers.filter((number) => /\/Type\s*\/OCG\b/.test(pdf.object(number)))
  const off = layers.filter((layer) => {
    const name = nameOf(pdf.object(layer))
    return hidden.includes(name) && !shown.includes(name)
  })
  const list = (numbers: number[]) => `[${numbers.map((number) => `${number} 0 R`).join(' ')}]`
  const properties = `/OCProperties<</OCGs${list(layers)}/D<</Order${list(layers)}/OFF${list(off)}>>>>`
  if (off.length) pdf.replaceRoot(pdf.object(pdf.root).replace(/>>$/, `${properties}>>`))
  pdf.close()
}

const nameOf = (layer: string) => /\/Name\s*(\((?:\\.|[^\\)])*\)|<[^>]*>)/s.exec(layer)?.[1] ?? ''
