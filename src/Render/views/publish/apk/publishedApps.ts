/** A phone takes an app for a new version of the one that has its ID, so a book keeps its own and gets no other's. */
import { toMD5 } from '@share/codec/md5.ts'
import { getPathFilename } from '@share/misc/pathNames.ts'
import type { APKDataClass } from '@share/moduleTypes/packages.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { getStoreData, setStoreData } from '@render/commonUtils/storeData.ts'
import { store } from '@render/store/index.ts'
import { isOfThisBook, markWithBook } from '../textsOfBook.ts'

/** What phones compare. They refuse a lower version than the one they have. */
export type AppVersion = Pick<APKDataClass, 'appid' | 'vcode'>

interface PublishedApp extends AppVersion {
  ofBook: string[]
  /** It stays when the project is saved, or lies elsewhere. A PDF that is imported again makes a new one. */
  bookId: string
}

const publishedApps = async () =>
  (await getStoreData<PublishedApp[]>(SettingsStoreTypes.PUBLISHED_APPS)) ?? []

/** A copy of the project under another name becomes another book, such as the next year's report. */
function isThisBook(app: PublishedApp) {
  const formerName = getPathFilename(app.ofBook[0])
  const hasName = !formerName || formerName === getPathFilename(store.ToolBar.projectPath)
  return isOfThisBook(app) || (hasName && app.bookId === store.Main.projectClientBookId)
}

/** The app that readers have of this book; without one the proposed, whose ID is made different where it is taken. */
export async function appForReaders({ appid, vcode }: AppVersion): Promise<AppVersion> {
  const apps = await publishedApps()
  const own = apps.find(isThisBook)
  if (own) return { appid: own.appid, vcode: own.vcode }
  const isTaken = apps.some((app) => app.appid === appid)
  return { appid: isTaken ? appid + toMD5(store.Main.projectClientBookId).slice(0, 8) : appid, vcode }
}

export async function rememberApp({ appid, vcode }: AppVersion) {
  const others = (await publishedApps()).filter((app) => !isThisBook(app))
  const app = markWithBook({ appid, vcode, bookId: store.Main.projectClientBookId })
  setStoreData(SettingsStoreTypes.PUBLISHED_APPS, [app, ...others])
}
