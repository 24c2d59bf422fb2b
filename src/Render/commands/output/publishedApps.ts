/** A phone takes an app for a new version of the one that has its ID, so a book keeps its own and gets no other's. */
import { toMD5 } from '@share/codec/md5.ts'
import type { APKDataClass } from '@share/moduleTypes/packages.ts'
import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { iconAtHand } from './chosenIcons.ts'
import { isOwnWording, openBook, ownAmong } from './ofBook.ts'
import { publishedBooks, rememberPublished } from './publishedBooks.ts'

/** What readers have on their phones. These refuse a lower version. */
export type PublishedApp = Pick<
  APKDataClass,
  'appid' | 'appname' | 'appicon' | 'vcode' | 'vname' | 'readerId'
>

/** The app that readers have of a book; without one the proposed, whose ID is made different where it is taken. */
export async function appForReaders(proposed: PublishedApp, book = openBook()): Promise<PublishedApp> {
  const apps = await publishedBooks<PublishedApp>(SettingsStoreTypes.PUBLISHED_APPS)
  const own = ownAmong(apps, book)
  const bookId = book.ofBook[2]
  if (own) {
    const { appid, vcode, vname } = own
    const isChosen = proposed.appicon !== renderResourcePath.DEFAULT_APP_ICON
    return {
      appid,
      vcode,
      vname,
      appname: isOwnWording(own.appname, own) ? own.appname : book.proposedTitle,
      appicon: (!isChosen && (await iconAtHand(own.appicon))) || proposed.appicon,
      readerId: own.readerId ?? bookId
    }
  }
  const isTaken = apps.some(({ appid }) => appid === proposed.appid)
  return {
    ...proposed,
    appid: isTaken ? proposed.appid + toMD5(book.ofBook.join('\n')).slice(0, 8) : proposed.appid,
    readerId: bookId
  }
}

export const rememberApp = (
  { appid, appname, appicon, vcode, vname, readerId }: PublishedApp,
  book = openBook()
) =>
  rememberPublished(
    SettingsStoreTypes.PUBLISHED_APPS,
    { appid, appname, appicon, vcode, vname, readerId },
    book
  )
