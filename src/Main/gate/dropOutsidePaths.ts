import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { SOME_FILE_KEY } from '@share/book/fileSettings.ts'
import { placeInside } from '../utils/index.ts'

/**
 * A book from somebody else may name files outside its folder. Such a file counts as missing from the start, so that
 * nothing later shows, copies or overwrites it.
 */
export function dropOutsidePaths(book: BookConfigProto, bookDir: string) {
  const drop = (record: object | undefined, fields: string[], missing: string) => {
    const values = (record ?? {}) as Record<string, unknown>
    for (const field of fields) {
      if (values[field] && !placeInside(bookDir, values[field])) values[field] = missing
    }
  }
  for (const page of book.leafcast_pages) drop(page, ['l', 't', 'n'], 'none')
  drop(book.bookConfig, [...SOME_FILE_KEY, 'mainPDF'], '')
  for (const attachment of book.downloadconfig?.attachments ?? []) drop(attachment, ['file'], '')
  const voices = book.assistantConfig?.Assistant?.Resources?.mp3 ?? {}
  for (const voice of Object.values(voices)) drop(voice, ['file', 'lrc'], '')
}
