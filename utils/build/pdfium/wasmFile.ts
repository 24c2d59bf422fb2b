/** As much of WebAssembly's binary format as it takes to exchange functions. */

const HEADER_SIZE = 8
export const SIGNATURES = 3
export const BODIES = 10

/** The contents of a file's sections by their kinds, in the file's order. Remarks, of kind 0, are left out. */
export function readSections(file: Uint8Array): Map<number, Uint8Array> {
  const sections = new Map<number, Uint8Array>()
  const reader = new Reader(file.subarray(HEADER_SIZE))
  while (!reader.isAtEnd) sections.set(reader.number(), reader.sized())
  sections.delete(0)
  return sections
}

export const writeSections = (sections: Map<number, Uint8Array>) =>
  Buffer.concat([
    Buffer.from('\0asm\x01\0\0\0'),
    ...[...sections].flatMap(([kind, content]) => [number(kind), sized(content)])
  ])

export const readSignatures = (section: Uint8Array) => readList(section, (reader) => reader.number())
export const readBodies = (section: Uint8Array) => readList(section, (reader) => reader.sized())
export const writeSignatures = (signatures: number[]) => writeList(signatures.map(number))
export const writeBodies = (bodies: Uint8Array[]) => writeList(bodies.map(sized))

function readList<Item>(section: Uint8Array, readItem: (reader: Reader) => Item) {
  const reader = new Reader(section)
  return Array.from({ length: reader.number() }, () => readItem(reader))
}

const writeList = (items: Uint8Array[]) => Buffer.concat([number(items.length), ...items])
const sized = (content: Uint8Array) => Buffer.concat([number(content.length), content])

/** Seven bits a byte, the lowest first; the eighth tells that more follow. */
const number = (value: number): Uint8Array =>
  value < 0x80 ? Uint8Array.of(value) : Uint8Array.of((value & 0x7f) | 0x80, ...number(value >>> 7))

class Reader {
  private place = 0
  private readonly bytes: Uint8Array

  constructor(bytes: Uint8Array) {
    this.bytes = bytes
  }

  get isAtEnd() {
    return this.place >= this.bytes.length
  }

  number(): number {
    const byte = this.bytes[this.place++]
    return byte < 0x80 ? byte : (byte & 0x7f) + this.number() * 0x80
  }

  sized() {
    const size = this.number()
    return this.bytes.subarray(this.place, (this.place += size))
  }
}
