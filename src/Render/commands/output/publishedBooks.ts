/** What each book was last published with. A format has a list of its own, with the latest book first. */
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { getStoreData, setStoreData } from '@render/commonUtils/storeData.ts'
import { isOfBook, markWithBook, marksOfBook, type OfBook } from './ofBook.ts'

const { PUBLISHED_APPS, PUBLISHED_EXES, PUBLISHED_MAC_APPS, PUBLISHED_PLUGINS } = SettingsStoreTypes
const LISTS = [PUBLISHED_APPS, PUBLISHED_EXES, PUBLISHED_MAC_APPS, PUBLISHED_PLUGINS] as const

export type BookList = (typeof LISTS)[number]

export const publishedBooks = async <Options extends object>(list: BookList) =>
  (await getStoreData<(Options & OfBook)[]>(list)) ?? []

export async function rememberPublished(list: BookList, options: object, book = marksOfBook()) {
  const books = await publishedBooks(list)
  const former = books.find((one) => isOfBook(one, book))?.ofBook ?? []
  const others = books.filter((one) => !isOfBook(one, book))
  // An opened project doesn't know its PDF, nor a batch its book's ID.
  const [project, ...origins] = book
  const ofBook = [project, ...origins.map((origin, index) => origin || former[index + 1])]
  setStoreData(list, [markWithBook(options, ofBook), ...others])
}

/** What was published before its book had a project belongs to the first one, and to none of its copies. */
export async function givePublishedToProject() {
  for (const list of LISTS) {
    const books = await publishedBooks(list)
    const own = books.find((one) => isOfBook(one))
    if (own)
      setStoreData(
        list,
        books.map((one) => (one === own ? { ...one, ofBook: marksOfBook() } : one))
      )
  }
}
