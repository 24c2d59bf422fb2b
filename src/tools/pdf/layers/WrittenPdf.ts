import { appendFileSync, closeSync, fstatSync, openSync, readSync } from 'node:fs'

/** So much of the file's end tells where the table begins. */
const END_SIZE = 1024

/** Looks up objects of a PDF as PDFium writes it: as plain text, found by the table at the file's end. */
export class WrittenPdf {
  private readonly file: number
  private readonly offsets = new Map<number, number>()
  private readonly size: number
  private readonly tableStart: number
  private readonly trailer: string

  constructor(private readonly path: string) {
    this.file = openSync(path, 'r')
    this.size = fstatSync(this.file).size
    const end = this.read(Math.max(this.size - END_SIZE, 0), END_SIZE)
    this.tableStart = Number(/startxref\s+(\d+)/.exec(end)![1])
    const [table, trailer] = this.read(this.tableStart, this.size - this.tableStart).split('trailer')
    this.trailer = /<<.*>>/s.exec(trailer)![0]
    let number = 0
    // Either the number of the first object that follows, or the place of the next one.
    for (const [, value, kind] of table.matchAll(/(\d+) \d+(?: ([nf]))?/g)) {
      if (!kind) number = Number(value)
      else {
        if (kind === 'n') this.offsets.set(number, Number(value))
        number++
      }
    }
  }

  get numbers() {
    return [...this.offsets.keys()]
  }

  get root() {
    return referencesIn(/\/Root[^R]*R/.exec(this.trailer)![0])[0]
  }

  /** An object's text; of a stream only the beginning. */
  object(number: number): string {
    const start = this.offsets.get(number)
    if (start === undefined) return ''
    for (let length = 1024; ; length *= 4) {
      const text = this.read(start, length)
      const end = text.search(/endobj|stream\r?\n/)
      if (end >= 0 || start + length >= this.size) return text.slice(text.indexOf('obj') + 3, end).trim()
    }
  }

  /** The value of a key in the text of a dictionary, looked up when it is an object of its own. */
  value(dictionary: string, key: string): string {
    const start = dictionary.search(new RegExp(`/${key}(?![A-Za-z])`))
    if (start < 0) return ''
    const value = dictionary.slice(start + key.length + 1).trimStart()
    const reference = /^(\d+) 0 R/.exec(value)
    return reference ? this.object(Number(reference[1])) : balanced(value)
  }

  /** Adds a new version of the document's root to the end of the file. */
  replaceRoot(text: string) {
    const entry = String(this.size).padStart(10, '0')
    const trailer = this.trailer.replace(/>>$/, `/Prev ${this.tableStart}>>`)
    const root = `${this.root} 0 obj\n${text}\nendobj\n`
    const table = `xref\n${this.root} 1\n${entry} 00000 n \ntrailer\n${trailer}\nstartxref\n`
    appendFileSync(this.path, `${root}${table}${this.size + root.length}\n%%EOF\n`, 'latin1')
  }

  close() {
    closeSync(this.file)
  }

  private read(position: number, length: number) {
    const bytes = Buffer.alloc(length)
    return bytes.toString('latin1', 0, readSync(this.file, bytes, 0, length, position))
  }
}

export const referencesIn = (text: string) =>
  Array.from(text.matchAll(/(\d+) 0 R/g), ([, number]) => Number(number))

/** The dictionary or list that a text begins with. */
function balanced(text: string) {
  let depth = 0
  for (const { 0: bracket, index } of text.matchAll(/<<|>>|\[|\]/g)) {
    depth += bracket === '<<' || bracket === '[' ? 1 : -1
    if (depth <= 0) return text.slice(0, index + bracket.length)
  }
  return text
}
