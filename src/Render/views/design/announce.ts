/** What the editors tell the live preview. */
import type { SettingValue } from '@share/book/settings/settingsTree.ts'
import { EmitTypes } from '@share/communicationTypes/emitTypes.ts'
import { emitter } from '@render/commonUtils/emitter.ts'

/** One setting, which the viewer may be able to take as it runs. */
export const announceSetting = (key: string, value: SettingValue | undefined) =>
  emitter.emit(EmitTypes.SETTING_VALUE_CHANGE, { key, value })

/** The book must be written anew. */
export const announceChange = () => emitter.emit(EmitTypes.CHANGE_CONFIG_VALUE)

/** The same, once the user has stopped for a second. */
export const announceChangeSoon = () => emitter.emit(EmitTypes.DELAY_CHANGE_CONFIG_VALUE)
