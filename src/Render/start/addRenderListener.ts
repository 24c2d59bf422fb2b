import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { SendMsgTypes } from '@share/communicationTypes/messageTypes.ts'
import type { DownloadOutcome } from '@share/moduleTypes/update.ts'
import type { AppInfo } from '@share/settings/userPreferences.ts'
import { reloadBook } from '@render/commands/book/loadBook.ts'
import { hostChannels } from '@render/commonUtils/hostServices.ts'
import { mayLeaveProject } from '@render/commands/project/checkProjectSaveStatus.ts'
import { openInWorkspace } from '@render/commands/project/openInWorkspace.ts'
import { sleep } from '@render/commonUtils/sleep.ts'
import { closeFromHome, closeWindow } from '@render/commands/windowControls.ts'
import { router } from '@render/commands/router.ts'
import { store } from '@render/store/index.ts'

interface ProgressInfo {
  progressNum: number
  progressMsg: string
}

/** A finished progress goes after a second, unless newer work has begun. */
async function showProgress(info: ProgressInfo) {
  store.ToolBar.CHANGE_PROCESS_INFO(info)
  if (info.progressNum !== 100) return
  await sleep(1000)
  const { ToolBar } = store
  if (ToolBar.progressInfo.progressNum === 100)
    ToolBar.CHANGE_PROCESS_INFO({ progressNum: 0, progressMsg: '' })
}

/** Opens a project file that the user has opened in the system. */
async function openLaunchFile(file: string) {
  store.Main.LM_OPEN_FILE(file)
  // The first page's guard tells the window where the working book lies.
  await router.isReady()
  if (await mayLeaveProject('open')) await openInWorkspace(file)
}

/** The frame's close button does what the page's own one does. */
const closeByFrame = () => (router.currentRoute.value.name === 'home' ? closeFromHome() : closeWindow())

/** What the window does when the main process tells it something. */
export function addRenderListener() {
  const { Main, ToolBar, Home } = store
  const on = <Payload>(channel: SendMsgTypes, act: (payload: Payload) => void) =>
    hostChannels.subscribe<Payload>(channel, (_event, payload) => act(payload))

  on(SendMsgTypes.APP_IS_READY, (info: { status: boolean }) => Main.SET_APP_STATUS(info))
  on(SendMsgTypes.APP_SAVE_INFO, (info: AppInfo) => Main.SAVE_APP_INFO(info))
  on(SendMsgTypes.APP_IS_OPEN_DEV_TOOLS, ({ isOpen }: { isOpen: boolean }) => Main.TOGGLE_DEV_TOOLS(isOpen))
  on(SendMsgTypes.LM_OPEN_FILE, openLaunchFile)
  on(SendMsgTypes.MAIN_WINDOW_CLOSE_REQUEST, closeByFrame)
  on(SendMsgTypes.MAIN_WINDOW_MAX, () => ToolBar.SET_WINDOW_SIZE('max'))
  on(SendMsgTypes.MAIN_WINDOW_UNMAX, () => ToolBar.SET_WINDOW_SIZE('unmax'))
  on(SendMsgTypes.CLOSE_EDITOR_SEND_CONFIG, (book: BookConfigProto) => {
    reloadBook(book)
    Main.SET_PROJECT_SAVE_STATE(false)
  })
  on(SendMsgTypes.DOWNLOAD_FILE, (percent: number) => Home.DOWNLOAD_FILE_PROGRESS(percent))
  on(SendMsgTypes.DOWNLOAD_FILE_SUCCESS, (outcome: DownloadOutcome) => Home.DOWNLOAD_FILE_SUCCESS(outcome))
  on(SendMsgTypes.RETURN_OTHER_PROGRESS, showProgress)
}
