import { closeSync, fstatSync, openSync, readSync } from 'node:fs'
import type { Pdfium } from './pdfium.ts'

/** Gives PDFium the pieces of a file that it asks for. */
export class FileReader {
  readonly size: number
  bytesRead = 0
  /** The address of what PDFium is to know of the file: its size and who reads it. */
  readonly access: number
  private readonly file: number
  private readonly readBlock: number

  constructor(
    private readonly pdfium: Pdfium,
    path: string
  ) {
    const { pdfium: memory } = pdfium
    this.file = openSync(path, 'r')
    this.size = fstatSync(this.file).size
    this.readBlock = memory.addFunction((_: number, position: number, buffer: number, size: number) => {
      this.bytesRead += size
      return readSync(this.file, memory.HEAPU8, buffer, size, position >>> 0) === size ? 1 : 0
    }, 'iiiii')
    this.access = memory.wasmExports.malloc(12)
    const noParameter = 0
    memory.HEAPU32.set([this.size, this.readBlock, noParameter], this.access >> 2)
  }

  close() {
    this.pdfium.pdfium.removeFunction(this.readBlock)
    this.pdfium.pdfium.wasmExports.free(this.access)
    closeSync(this.file)
  }
}
