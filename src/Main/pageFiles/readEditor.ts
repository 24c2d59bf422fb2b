import { readFile } from 'node:fs/promises'
import type { BookEditor } from '@share/book/editorData.ts'

/** Reads a book's javascript/editor.js as data: nothing in it is run. */
export async function readEditor(editorPath: string): Promise<BookEditor> {
  const text = await readFile(editorPath, 'utf8')
  const literal = /pageEditor\s*=([^]*?);?\s*$/.exec(text)?.[1]
  return { setting: {}, fixed_pos: 0, pageAnnos: [], ...(literal && JSON.parse(literal)) }
}
