import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { inWorkingBook } from '@render/commonUtils/paths.ts'
import { isAtHand } from '@render/commonUtils/isAtHand.ts'
import { getStoreData, setStoreData } from '@render/commonUtils/storeData.ts'

// A project file from elsewhere may name any picture of this machine as its icon, which a publication would carry out
// into the world.

const chosenIcons = async () => (await getStoreData<string[]>(SettingsStoreTypes.CHOSEN_ICONS)) ?? []

export async function rememberChosenIcon(icon: string) {
  setStoreData(SettingsStoreTypes.CHOSEN_ICONS, [...new Set([icon, ...(await chosenIcons())])])
}

/** A book's icon for its next publication, unless the file has gone. */
export const iconAtHand = async (icon?: string) => (icon && (await isAtHand(icon)) ? icon : undefined)

/** The icon that a project names, when it lies in the book or this user has chosen it; else none. */
export async function iconOfProject(icon: string) {
  if (!icon) return ''
  return inWorkingBook(icon) ?? ((await chosenIcons()).includes(icon) ? icon : '')
}
