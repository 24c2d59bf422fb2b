import { toMD5 } from '@share/codec/md5.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { store } from '@render/store/index.ts'
import { isOfBook, marksOfBook } from './ofBook.ts'
import { publishedBooks } from './publishedBooks.ts'

/** By this a program finds what its reader has written into an earlier edition. A copy of a project has the same book ID. */
export async function readerIdOfBook(): Promise<string> {
  const books = await publishedBooks<{ readerId: string }>(SettingsStoreTypes.PUBLISHED_EXES)
  const own = books.find((book) => isOfBook(book))
  if (own) return own.readerId
  const id = store.Main.projectClientBookId
  return books.some(({ readerId }) => readerId === id) ? id + toMD5(marksOfBook().join('\n')).slice(0, 8) : id
}
