/**
 * A book for Windows is the wrapper program with the book's files right behind its last section, which leaves the end
 * of the file to a code signature. launchers/wrapper.c reads them:
 *
 *   "FLIPBOOK", 16 hex digits that name the content, the number of files;
 *   for each file the name's length in bytes, the size, the name in UTF-16, the content.
 */
import { createHash } from 'node:crypto'
import { joined, u32 } from '../bytes.ts'
import type { OnProgress } from '../../commandLine.ts'
import { checksumOf, piecesOf, writeAside, type PackedFile } from '../files.ts'

const SECTION_HEADER_SIZE = 40

/** The program without what is packed behind it. */
export function readProgram(file: string): Buffer {
  const [start = Buffer.alloc(0)] = piecesOf(file)
  if (start.toString('latin1', 0, 2) !== 'MZ') throw new Error(`${file} is no Windows program.`)
  const header = start.readUInt32LE(0x3c)
  const sections = header + 24 + start.readUInt16LE(header + 20)
  const ends = Array.from({ length: start.readUInt16LE(header + 6) }, (_, index) => {
    const section = sections + index * SECTION_HEADER_SIZE
    return start.readUInt32LE(section + 16) + start.readUInt32LE(section + 20)
  })

  const program = Buffer.alloc(Math.max(...ends))
  let length = 0
  for (const piece of piecesOf(file)) {
    length += piece.copy(program, length)
    if (length === program.length) return program
  }
  throw new Error(`${file} is cut short.`)
}

export function writeWithPayload(
  target: string,
  program: Uint8Array,
  files: PackedFile[],
  onProgress: OnProgress
) {
  const digest = createHash('sha256')
  for (const file of files) digest.update(`${file.name}\0${file.size}\0${checksumOf(file)}\0`)
  writeAside(target, (write) => {
    write(joined(program, Buffer.from(`FLIPBOOK${digest.digest('hex').slice(0, 16)}`), u32(files.length)))
    for (const [index, file] of files.entries()) {
      const name = Buffer.from(file.name, 'utf16le')
      write(joined(u32(name.length, file.size), name))
      for (const piece of file.pieces()) write(piece)
      onProgress(index + 1, files.length)
    }
  })
}

/** Changes the program and carries its payload over, which is never held in memory. */
export function editProgram(source: string, target: string, edit: (program: Buffer) => Uint8Array) {
  const program = readProgram(source)
  const edited = edit(program)
  writeAside(target, (write) => {
    write(edited)
    for (const piece of piecesOf(source, program.length)) write(piece)
  })
}
