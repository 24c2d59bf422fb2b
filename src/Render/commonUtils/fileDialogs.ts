import type { FileDialogOptions } from '@share/moduleTypes/fileDialog.ts'
import { askMain } from './askMain.ts'
import { hostChannels } from './hostServices.ts'

/** Resolves with the chosen path, or with an empty text when nothing was chosen. */
export const showSaveWindow = (options: FileDialogOptions) => ask('SHOW_SAVE_WINDOW', options, '')

/** Resolves with the chosen paths; the list is empty when nothing was chosen. */
export const showOpenWindow = (options: FileDialogOptions) => ask<string[]>('SHOW_OPEN_WINDOW', options, [])

let isOpen = false

/** The system's dialogs don't keep a second click from this window, so a dialog that is open stays the only one. */
async function ask<Chosen>(
  channel: 'SHOW_SAVE_WINDOW' | 'SHOW_OPEN_WINDOW',
  options: FileDialogOptions,
  nothing: Chosen
): Promise<Chosen> {
  if (isOpen) return nothing
  isOpen = true
  try {
    return await askMain<Chosen>(channel, options)
  } catch {
    return nothing
  } finally {
    isOpen = false
  }
}

export function revealInFileExplorer(place: string) {
  hostChannels.send('SHOW_ITEM_IN_FOLDER', place)
}
