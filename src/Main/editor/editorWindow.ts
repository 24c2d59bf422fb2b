import { EditorMessageTypes } from '@share/communicationTypes/messageTypes.ts'
import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import type { EditorStartData } from '@share/moduleTypes/editor.ts'
import type { ShellApp, ShellWindow } from '../../shell/index.ts'
import type { RemovableChannels } from '../channels.ts'
import { removeStaticFolder } from '../editorFolder/index.ts'
import { logger } from '../logger/index.ts'
import { getStoreData, setStoreData } from '../storeModule/index.ts'
import {
  checkWindowSize,
  getWindowOptions,
  openOutside,
  pageAddress,
  windowFactory,
  type StoredBounds
} from '../window/index.ts'
import { getSystemFonts } from './systemFonts.ts'
import { removeUnusedUploads } from './uploads.ts'
import { withSearchPages } from './withSearchPages.ts'

const EDITOR_WINDOW_SIZE_KEY = 'winSizeeditor'

/** Answered only while the editor window is open. */
const WINDOW_CHANNELS = [
  EditorMessageTypes.BACK_DATE_FROM_MAIN,
  EditorMessageTypes.EDITOR_TOGGLE_DEV_TOOLS,
  EditorMessageTypes.EDITOR_MINIMIZE_WINDOW,
  EditorMessageTypes.EDITOR_MAXIMIZE_WINDOW,
  EditorMessageTypes.EDITOR_CLOSE_WINDOW,
  EditorMessageTypes.EDITOR_GET_OS_FONT_LIST
]

/** Returns once the window's page has begun to load. */
export async function creatEditorWin(app: ShellApp, parentWin: ShellWindow) {
  const { config, isMaximize } = checkWindowSize(getStoreData<StoredBounds>(EDITOR_WINDOW_SIZE_KEY))
  const window = await windowFactory.createEditorWindow(app, {
    ...getWindowOptions(app, 'editor'),
    bounds: config
  })
  initEditorEnv(app.channels, window)
  window.onClose(async (last) => {
    setStoreData(EDITOR_WINDOW_SIZE_KEY, last)
    logger.info('close editor window')
    removeEditorEnv(app.channels)
    await Promise.all([removeStaticFolder(), removeUnusedUploads()])
    await parentWin.send(EditorMessageTypes.EDITOR_CLOSE_WINDOW_FROM_EDITOR)
  })
  // The page saves before it closes. One that doesn't listen has nothing to save.
  window.onCloseRequest(async () => !(await window.send(EditorMessageTypes.EDITOR_CLOSE_REQUEST)))
  window.onMaximize(() => void window.send(EditorMessageTypes.EDITOR_MAIN_WINDOW_MAX))
  window.onUnmaximize(() => void window.send(EditorMessageTypes.EDITOR_MAIN_WINDOW_UNMAX))
  window.onNewWindow((address, fromFrame) => openOutside(address.replace(/^\/\//, 'http://'), fromFrame))
  loadPage(app, window).catch((error: Error) => logger.error('fail to load file', error.message))
  if (isMaximize) window.maximize()
}

async function loadPage(app: ShellApp, window: ShellWindow) {
  await window.load(pageAddress(app, 'EditorRender/'))
  await window.send(EditorMessageTypes.EDITOR_DOM_FINISH)
  if (APP_IS_DEV) await window.toggleDevTools()
}

function initEditorEnv(channels: RemovableChannels, editorWin: ShellWindow) {
  channels.on(EditorMessageTypes.BACK_DATE_FROM_MAIN, async (_from, data: EditorStartData) =>
    editorWin.send(EditorMessageTypes.EDITOR_BACK_DATE_FROM_MAIN, await withSearchPages(data))
  )
  channels.on(EditorMessageTypes.EDITOR_TOGGLE_DEV_TOOLS, () => editorWin.toggleDevTools())
  channels.on(EditorMessageTypes.EDITOR_MINIMIZE_WINDOW, () => editorWin.minimize())
  channels.on(EditorMessageTypes.EDITOR_MAXIMIZE_WINDOW, () => editorWin.toggleMaximized())
  channels.handle(EditorMessageTypes.EDITOR_CLOSE_WINDOW, () => editorWin.close())
  channels.handle(EditorMessageTypes.EDITOR_GET_OS_FONT_LIST, () => {
    logger.info('EDITOR_GET_OS_FONT_LIST start -----')
    return getSystemFonts().then(
      (fonts) => new ReturnData(fonts),
      () => new ErrorReturnData('fail to get font list')
    )
  })
}

function removeEditorEnv(channels: RemovableChannels) {
  for (const channel of WINDOW_CHANNELS) channels.removeAll(channel)
}
