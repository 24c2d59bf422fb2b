/** A template or a re-import can leave contents and tabs that name pages behind the book's end. Readers see none of them. */
import type { OutlineEntry } from '@share/book/blocks.ts'
import type { BMTConfig, BookmarkTab } from '@share/book/BMTConfig.ts'
import type { Book } from './Book.ts'

export const isBehindEnd = ({ pages }: Book, page: unknown) => Number(page) > pages.length

export function contentsOf(book: Book, entries = book.data.ols ?? []): OutlineEntry[] {
  return entries
    .filter((entry) => !isBehindEnd(book, entry.page))
    .map((entry) => ({ ...entry, children: contentsOf(book, entry.children ?? []) }))
}

export function tabsOf(book: Book): BookmarkTab[] {
  const tabs = book.settings.record<BMTConfig>('bmtConfig')?.tabs ?? []
  return tabs.filter((tab) => !isBehindEnd(book, tab.pageIndex))
}
