/** What each book was last published with. A format has a list of its own, with the latest book first. */
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { getStoreData, setStoreData } from '@render/commonUtils/storeData.ts'
import { isOfBook, marksToRemember, openBook, ownAmong, type Book, type OfBook } from './ofBook.ts'

const { PUBLISHED_APPS, PUBLISHED_EXES, PUBLISHED_MAC_APPS, PUBLISHED_PAGES, PUBLISHED_PLUGINS } =
  SettingsStoreTypes
const LISTS = [
  PUBLISHED_APPS,
  PUBLISHED_EXES,
  PUBLISHED_MAC_APPS,
  PUBLISHED_PAGES,
  PUBLISHED_PLUGINS
] as const

/** Each holds a format's last publication, whichever book that was. */
const LAST_OPTIONS = [
  SettingsStoreTypes.GET_OUTPUT_SETHTML,
  SettingsStoreTypes.OUTPUT_APK_OPTS,
  SettingsStoreTypes.OUTPUT_APP_OPTS,
  SettingsStoreTypes.OUTPUT_EXE_OPTS,
  SettingsStoreTypes.OUTPUT_WORDPRESS
]

export type BookList = (typeof LISTS)[number]

export const publishedBooks = async <Options extends object>(list: BookList) =>
  (await getStoreData<(Options & OfBook)[]>(list)) ?? []

/** What the open book was last published with. */
export const ownPublished = async <Options extends object>(list: BookList) =>
  ownAmong(await publishedBooks<Options>(list))

export async function rememberPublished(list: BookList, options: object, book = openBook()) {
  const books = await publishedBooks(list)
  const own = ownAmong(books, book)
  const others = books.filter((one) => one !== own)
  setStoreData(list, [{ ...options, ...book, ofBook: marksToRemember(book, own, others) }, ...others])
}

/** What was published before its book had a project belongs to the first one, and to none of its copies. */
export async function givePublishedToProject(book: Book) {
  const { ofBook } = book
  const isWithoutProject = (published: OfBook) => !published.ofBook?.[0]
  for (const list of LISTS) {
    const books = await publishedBooks(list)
    const own = ownAmong(books, book)
    if (own && isWithoutProject(own))
      setStoreData(
        list,
        books.map((one) => (one === own ? { ...one, ofBook } : one))
      )
  }
  for (const key of LAST_OPTIONS) {
    const last = await getStoreData<OfBook>(key)
    if (last && isWithoutProject(last) && isOfBook(last, book)) setStoreData(key, { ...last, ofBook })
  }
}
