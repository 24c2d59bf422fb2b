import { store } from '@render/store/index.ts'
import { hostChannels } from '@render/commonUtils/hostServices.ts'
import { giveUpImports, untilBookIsFree } from './book/bookInUse.ts'
import { endWork, mayEndWork } from './output/runningWork.ts'
import { mayLeaveProject } from './project/checkProjectSaveStatus.ts'

let closing: Promise<void> | undefined

/** The window's frame can be used while a question is open; one question is enough. */
const once = (close: () => Promise<void>) => (closing ??= close().finally(() => (closing = undefined)))

/** Closes the program, unless the user stops at a question about running uploads, batches or unsaved work. */
export const closeWindow = () =>
  once(async () => {
    if (await mayEndProgram('close')) await endProgram()
  })

/** Whoever is on the home page has already been asked about unsaved work. */
export const closeFromHome = () =>
  once(async () => {
    if (await mayStopWork()) await endProgram()
  })

export const mayEndProgram = async (trigger: 'close' | 'install') =>
  (await mayStopWork()) && mayLeaveProject(trigger)

async function mayStopWork() {
  const isAgreed = await mayEndWork()
  if (isAgreed) giveUpImports()
  return isAgreed
}

export async function endProgram() {
  // A publication may have begun behind the question.
  await untilBookIsFree()
  await endWork()
  // Empties the preview, which would ask for pages that are being removed.
  store.Main.SAVE_PROJECT_IMPORT_INFO({ projectHtmlPath: '' })
  hostChannels.send('CLOSE_WINDOW')
}

export const minimizeWindow = () => hostChannels.send('MINIMIZE_WINDOW')
/** Also takes a maximised window back to its former size. */
export const maximizeWindow = () => hostChannels.send('MAXIMIZE_WINDOW')
