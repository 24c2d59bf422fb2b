import { askMain } from './askMain'
import { hostChannels } from './hostServices'

export interface FileDialogOptions {
  title?: string
  /** A folder to start in, or folder and proposed file name. */
  defaultPath?: string
  /** Extensions without the dot; "*" admits every file. */
  filters?: { name: string; extensions: string[] }[]
}

export interface OpenDialogOptions extends FileDialogOptions {
  properties?: ('openFile' | 'openDirectory' | 'multiSelections')[]
}

/** Resolves with the chosen path, or with an empty text when nothing was chosen. */
export async function showSaveWindow(options: FileDialogOptions): Promise<string> {
  try {
    return await askMain<string>('SHOW_SAVE_WINDOW', options)
  } catch {
    return ''
  }
}

/** Resolves with the chosen paths; the list is empty when nothing was chosen. */
export async function showOpenWindow(options: OpenDialogOptions): Promise<string[]> {
  try {
    return await askMain<string[]>('SHOW_OPEN_WINDOW', options)
  } catch {
    return []
  }
}

export function revealInFileExplorer(place: string) {
  hostChannels.send('SHOW_ITEM_IN_FOLDER', place)
}
