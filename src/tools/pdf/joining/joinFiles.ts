import { hideLayers, type Layers, readLayers } from '../layers/layers.ts'
import { PdfFile } from '../pdfium/PdfFile.ts'
import { compilePdfium, type Pdfium, startPdfium } from '../pdfium/pdfium.ts'
import { saveDocument } from '../pdfium/saveDocument.ts'
import { JoinedCopy } from './JoinedCopy.ts'

/** Joins PDFs into one that keeps their links, outlines and hidden layers. */
export async function joinFiles(sources: string[], target: string) {
  const pdfium = await startPdfium(await compilePdfium())
  const joined = pdfium.FPDF_CreateNewDocument()
  let pageCount = 0
  for (const source of sources) {
    const firstPage = pageCount
    pageCount += copyPages(pdfium, source, joined, firstPage)
    const file = PdfFile.open(pdfium, source, '')
    new JoinedCopy(file, joined, firstPage).restore()
    file.close()
  }
  saveDocument(pdfium, joined, target)
  const layers: Layers = { shown: [], hidden: [] }
  for (const source of sources) {
    const { shown, hidden } = await readLayers(source, '', target)
    layers.shown.push(...shown)
    layers.hidden.push(...hidden)
  }
  hideLayers(target, layers)
}

/** A source keeps what it has read beside the copy, so a large one is opened again for every part of its pages. */
const PART_SIZE = 128 * 1024 * 1024

function copyPages(pdfium: Pdfium, source: string, joined: number, place: number): number {
  for (let done = 0; ;) {
    const file = PdfFile.open(pdfium, source, '')
    const last = Math.min(done + Math.ceil((file.pageCount * PART_SIZE) / file.size), file.pageCount)
    if (!pdfium.FPDF_ImportPages(joined, file.handle, `${done + 1}-${last}`, place + done)) {
      throw new Error(`The pages of ${source} can't be copied.`)
    }
    file.close()
    if (last === file.pageCount) return last
    done = last
  }
}
