import { THEME_KEYS, themePreset, themeTile, type ThemePreset } from '@share/book/themePresets.ts'
import { slash } from '@share/misc/pathNames.ts'
import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { announceChange } from '@render/commands/announce.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { toFileProtocolPath } from '@render/commonUtils/paths.ts'
import { storeFile } from '@render/commands/book/storeFile.ts'
import { store } from '@render/store/index.ts'
import type { Tile } from './tiles.ts'

interface ThemeEntry extends Tile {
  data: ThemePreset
}

export function themeData(): ThemeEntry[] {
  const resources = slash(renderResourcePath.PUBLIC_PATH)
  return THEME_KEYS.map((key) => ({
    key,
    title: i18n.t(`${['Forest', 'Leaves'].includes(key) ? 'v5_15_3' : 'ttsTitle'}.theme${key}`),
    background: toFileProtocolPath(themeTile(key, resources)),
    data: themePreset(key, resources)
  }))
}

/** Gives the book a theme. Its colours apply even when its picture can't be copied into the book. */
export async function changeAppMainState({ key, data }: ThemeEntry) {
  const picture = data.backGroundImgURL
    ? await storeFile(data.backGroundImgURL).catch(() => undefined)
    : undefined
  store.Main.UPDATE_SETTING_INFO({ ...data, backGroundImgURL: picture?.fileSrc ?? '' })
  store.Main.CHANGE_THEME_SELECTED(key)
  announceChange()
}
