import { store } from '@render/store/index.ts'
import { hostChannels } from '@render/commonUtils/hostServices.ts'
import { mayLeaveProject } from './project/checkProjectSaveStatus.ts'
import { sleep } from '@render/commonUtils/sleep.ts'

let closing: Promise<void> | undefined

/** Closes the program, unless the user stops at the question about unsaved work. */
export function closeWindow(): Promise<void> {
  // The window's frame can be used while the question is open; one question is enough.
  closing ??= askAndClose().finally(() => (closing = undefined))
  return closing
}

async function askAndClose() {
  if (await mayEndProgram('close')) endProgram()
}

export async function mayEndProgram(trigger: 'close' | 'install') {
  // Closing empties the working book, of which a running publication still takes pages.
  while (store.ToolBar.isshowLoading) await sleep(100)
  return mayLeaveProject(trigger)
}

export function endProgram() {
  // Empties the preview, which would ask for pages that are being removed.
  store.Main.SAVE_PROJECT_IMPORT_INFO({ projectHtmlPath: '' })
  hostChannels.send('CLOSE_WINDOW')
}

/** Whoever is on the home page has already been asked about unsaved work. */
export const closeFromHome = () => hostChannels.send('CLOSE_WINDOW')

export const minimizeWindow = () => hostChannels.send('MINIMIZE_WINDOW')
/** Also takes a maximised window back to its former size. */
export const maximizeWindow = () => hostChannels.send('MAXIMIZE_WINDOW')
