import { readdir } from 'node:fs/promises'
import type { EditorBook, EditorStartData } from '@share/moduleTypes/editor.ts'
import { workingBook } from '../bookSkeleton/index.ts'

/** Older books have the words of their pages in page order, and no list that says so. */
export async function withSearchPages<Data extends Partial<EditorStartData>>(data: Data): Promise<Data> {
  if (!data.config) return data
  const book: EditorBook = JSON.parse(data.config)
  if (book.search_pages?.length) return data
  const files = await readdir(workingBook().FILES_SEARCH_DIR).catch(() => [])
  if (!files.some((name) => name.includes('text_position'))) return data
  const search_pages = Array.from({ length: data.pageLength ?? 0 }, (_, index) => ({ index }))
  return { ...data, config: JSON.stringify({ ...book, search_pages }) }
}
