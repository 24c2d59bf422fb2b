/** Earlier versions kept what was published in the user's settings, in a list for each format. They are only read. */
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { getStoreData } from '@render/commonUtils/storeData.ts'
import type { Published } from '@render/store/ToolBar.ts'

const LISTS = {
  apk: SettingsStoreTypes.PUBLISHED_APPS,
  exe: SettingsStoreTypes.PUBLISHED_EXES,
  app: SettingsStoreTypes.PUBLISHED_MAC_APPS,
  plugin: SettingsStoreTypes.PUBLISHED_PLUGINS
}

interface FormerEdition {
  ofBook?: [project: string, pdf: string, id: string]
  proposedTitle?: string
}

/** What a project or a PDF was published as. */
export async function formerBookOf(
  source: string
): Promise<{ id: string; published: Published } | undefined> {
  let id = ''
  const editions: Published[string] = {}
  for (const [format, list] of Object.entries(LISTS)) {
    const own = (await getStoreData<FormerEdition[]>(list))?.find(({ ofBook }) => ofBook?.includes(source))
    if (!own?.ofBook) continue
    id = own.ofBook[2]
    const wording = Object.entries(own).filter(([, value]) => value !== own.proposedTitle)
    editions[format as keyof typeof LISTS] = Object.fromEntries(wording)
  }
  return id ? { id, published: { '': editions } } : undefined
}

/** Icons elsewhere on this machine that the user has chosen. A project of somebody else may name any picture of his. */
export const formerIcons = async () => (await getStoreData<string[]>(SettingsStoreTypes.CHOSEN_ICONS)) ?? []
