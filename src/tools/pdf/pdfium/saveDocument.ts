import { closeSync, openSync, writeSync } from 'node:fs'
import { type Pdfium, withMemory } from './pdfium.ts'

const VERSION = 1
const ANEW = 2
const WITHOUT_PASSWORD = 3

/** Writes a document piece by piece, so its size doesn't matter. */
export function saveDocument(pdfium: Pdfium, document: number, path: string, { isProtected = false } = {}) {
  const { pdfium: memory } = pdfium
  const file = openSync(path, 'w')
  const writeBlock = memory.addFunction((_: number, start: number, size: number) => {
    for (let done = 0; done < size;) done += writeSync(file, memory.HEAPU8, start + done, size - done)
    return 1
  }, 'iiii')
  try {
    const isSaved = withMemory(pdfium, 8, (writer) => {
      memory.HEAPU32.set([VERSION, writeBlock], writer >> 2)
      return pdfium.FPDF_SaveAsCopy(document, writer, isProtected ? ANEW : WITHOUT_PASSWORD)
    })
    if (!isSaved) throw new Error(`The PDF could not be written to ${path}.`)
  } finally {
    memory.removeFunction(writeBlock)
    closeSync(file)
  }
}
