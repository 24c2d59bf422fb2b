/** Earlier versions kept what was published in the user's settings, in a list for each format. They are only read. */
import { getPathFilename } from '@share/misc/pathNames.ts'
import { DEFAULT_VCODE } from '@share/moduleTypes/packages.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { path } from '@render/commonUtils/hostServices.ts'
import { getStoreData } from '@render/commonUtils/storeData.ts'
import { optionsOfPage } from './optionsOfPage.ts'

const LISTS = {
  html: SettingsStoreTypes.PUBLISHED_PAGES,
  apk: SettingsStoreTypes.PUBLISHED_APPS,
  exe: SettingsStoreTypes.PUBLISHED_EXES,
  app: SettingsStoreTypes.PUBLISHED_MAC_APPS,
  plugin: SettingsStoreTypes.PUBLISHED_PLUGINS
}

interface FormerEdition {
  ofBook?: [project: string, pdf: string, id: string]
  proposedTitle?: string
  /** By this a program or an app finds readers' notes. */
  readerId?: string
  appid?: string
  vcode?: number
  /** Of a web page. */
  savePath?: string
  filename?: string
}

const editionsIn = async (list: SettingsStoreTypes) => (await getStoreData<FormerEdition[]>(list)) ?? []

/** What a PDF or a project was published as. One that lies elsewhere now is known by its name and its book's ID. */
export async function formerEditionsOf(source: string, bookId?: string) {
  const former = {
    id: '',
    project: '',
    page: {},
    editions: {} as Partial<Record<keyof typeof LISTS, object>>
  }
  const isMoved = ({ ofBook: [project, , id] = ['', '', ''] }: FormerEdition) =>
    id === bookId && getPathFilename(project) === getPathFilename(source)
  for (const [format, list] of Object.entries(LISTS)) {
    const all = await editionsIn(list)
    const own = all.find(({ ofBook }) => ofBook?.includes(source)) ?? all.find(isMoved)
    if (!own?.ofBook) continue
    const { ofBook, readerId, proposedTitle, ...edition } = own
    former.project ||= ofBook[0]
    former.id = readerId ?? (former.id || ofBook[2])
    const wording = Object.entries(edition).filter(([, value]) => value !== proposedTitle)
    if (format === 'html') former.page = await pageOf(own)
    else former.editions[format as keyof typeof LISTS] = Object.fromEntries(wording)
  }
  return former
}

/** The list has only its place. Nobody was asked to save a project after its publication. */
async function pageOf({ savePath = '', filename, proposedTitle }: FormerEdition) {
  const page = filename ? await optionsOfPage(path.join(savePath, `${filename}.html`)) : {}
  const { htmlTitle, htmlIcon } = page
  if (htmlTitle === undefined) return {}
  return {
    ...page,
    htmlTitle: htmlTitle === proposedTitle ? '' : htmlTitle,
    htmlIcon: htmlIcon && path.join(savePath, htmlIcon),
    savePath,
    filename,
    isGet: true
  }
}

/** Which book has an app ID, and in which version. */
export async function formerApp(appid: string) {
  const app = (await editionsIn(LISTS.apk)).find((app) => app.appid === appid)
  return app && { bookId: app.readerId ?? app.ofBook?.[2], vcode: app.vcode ?? DEFAULT_VCODE }
}

/** Icons elsewhere on this machine that the user has chosen. A project of somebody else may name any picture of his. */
export const formerIcons = async () => (await getStoreData<string[]>(SettingsStoreTypes.CHOSEN_ICONS)) ?? []
