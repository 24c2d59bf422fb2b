/** What the panels tell the live preview. */
import type { SettingValue } from '@share/book/settings/settingsTree.ts'
import { emitter } from '@render/commonUtils/emitter.ts'
import { store } from '@render/store/index.ts'

/** One setting, which the viewer may be able to take as it runs. */
export const announceSetting = (key: string, value: SettingValue | undefined) =>
  emitter.emit('SETTING_VALUE_CHANGE', { key, value })

/** The same for a value that comes from elsewhere than the setting's own row. */
export function writeSetting(key: string, value: SettingValue) {
  store.Main.UPDATE_SETTING_INFO({ [key]: value })
  announceSetting(key, value)
}

/** The book must be written anew. */
export const announceChange = () => emitter.emit('CHANGE_CONFIG_VALUE')

/** The same, once the user has stopped for a second. */
export const announceChangeSoon = () => emitter.emit('DELAY_CHANGE_CONFIG_VALUE')
