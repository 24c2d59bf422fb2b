import { toMD5 } from '@share/codec/md5.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { openBook, ownAmong, type Book, type OfBook } from './ofBook.ts'
import { publishedBooks, rememberPublished } from './publishedBooks.ts'

const { PUBLISHED_EXES } = SettingsStoreTypes

interface Program {
  readerId: string
}

const publishedPrograms = () => publishedBooks<Program>(PUBLISHED_EXES)

/** By this a program finds what its reader has written into an earlier edition. A copy of a project has the same book ID. */
export const readerIdOfBook = async (book = openBook()) => readerIdAmong(await publishedPrograms(), book)

function readerIdAmong(programs: (Program & OfBook)[], book: Book): string {
  const own = ownAmong(programs, book)
  if (own) return own.readerId
  const id = book.ofBook[2]
  return programs.some(({ readerId }) => readerId === id)
    ? id + toMD5(book.ofBook.join('\n')).slice(0, 8)
    : id
}

/** The other options of a batch hold for all its books, and are none's own. */
export async function readerIdInBatch(book: Book): Promise<string> {
  const programs = await publishedPrograms()
  const readerId = readerIdAmong(programs, book)
  if (!ownAmong(programs, book)) await rememberPublished(PUBLISHED_EXES, { readerId }, book)
  return readerId
}
