/** A phone takes an app for a new version of the one that has its ID, so a book keeps its own and gets no other's. */
import { toMD5 } from '@share/codec/md5.ts'
import type { APKDataClass } from '@share/moduleTypes/packages.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { getStoreData, setStoreData } from '@render/commonUtils/storeData.ts'
import { getPublishFileName } from './fileNames.ts'
import { isOfBook, isOwnWording, markWithBook, marksOfBook, type OfBook } from './ofBook.ts'

/** What readers have on their phones. These refuse a lower version. */
export type PublishedApp = Pick<APKDataClass, 'appid' | 'appname' | 'vcode' | 'vname'>

const publishedApps = async () =>
  (await getStoreData<(PublishedApp & OfBook)[]>(SettingsStoreTypes.PUBLISHED_APPS)) ?? []

const remember = (apps: PublishedApp[]) => setStoreData(SettingsStoreTypes.PUBLISHED_APPS, apps)

/** The app that readers have of a book; without one the proposed, whose ID is made different where it is taken. */
export async function appForReaders(proposed: PublishedApp, book = marksOfBook()): Promise<PublishedApp> {
  const apps = await publishedApps()
  const own = apps.find((app) => isOfBook(app, book))
  if (own) {
    const { appid, vcode, vname } = own
    return {
      appid,
      vcode,
      vname,
      appname: isOwnWording(own.appname, own) ? own.appname : getPublishFileName()
    }
  }
  const isTaken = apps.some(({ appid }) => appid === proposed.appid)
  return {
    ...proposed,
    appid: isTaken ? proposed.appid + toMD5(book.join('\n')).slice(0, 8) : proposed.appid
  }
}

export async function rememberApp({ appid, appname, vcode, vname }: PublishedApp, book = marksOfBook()) {
  const apps = await publishedApps()
  const former = apps.find((app) => isOfBook(app, book))?.ofBook ?? []
  const others = apps.filter((app) => !isOfBook(app, book))
  // An opened project doesn't know its PDF, nor a batch its book's ID.
  const [project, ...origins] = book
  const ofBook = [project, ...origins.map((origin, index) => origin || former[index + 1])]
  remember([markWithBook({ appid, appname, vcode, vname }, ofBook), ...others])
}

/** An app that was published before its book had a project belongs to the first one, and to none of its copies. */
export async function giveAppToProject() {
  const apps = await publishedApps()
  const own = apps.find((app) => isOfBook(app))
  if (own) remember(apps.map((app) => (app === own ? { ...app, ofBook: marksOfBook() } : app)))
}
