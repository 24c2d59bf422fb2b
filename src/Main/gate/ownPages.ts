import { hash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { getStoreData, setStoreData } from '../storeModule/index.ts'

/** A page or a drawing of a stranger's could do on the author's site whatever the author can. */
export const isPage = (name: string) => /\.(?:x?html?|xht|svgz?|xml|xslt?|mht|mhtml)\W*$/i.test(name)

const ownPages = () => getStoreData<string[]>(SettingsStoreTypes.OWN_PAGES) ?? []

const digestOf = async (file: string) => hash('sha256', await readFile(file))

/** What the user adds to a book comes from them, also once a project or a template has brought it back. */
export async function rememberOwnPage(file: string) {
  const digest = await digestOf(file)
  if (!ownPages().includes(digest)) setStoreData(SettingsStoreTypes.OWN_PAGES, [...ownPages(), digest])
}

export const isOwnPage = async (file: string) => ownPages().includes(await digestOf(file).catch(() => ''))
