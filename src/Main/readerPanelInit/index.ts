/** Registers every channel of the main process. */
import type { ShellApp, ShellWindow } from '../../shell/index.ts'
import { addFileListener } from '../addedFiles/index.ts'
import { addHeaderListener } from '../capture/index.ts'
import { addConvertListener, addGSListener } from '../convertModule/index.ts'
import { addBUGListener } from '../diagnostics/index.ts'
import { addDialogListener } from '../dialogs/index.ts'
import { addEditorListener } from '../editor/index.ts'
import { addLeftPanelListener, addToolbarListener } from '../fileModule/index.ts'
import { addLoggerListener } from '../logger/index.ts'
import { addOnlineServiceListener } from '../onlineService/index.ts'
import { addPageListener } from '../pageOperations/index.ts'
import { addProjectCoverListener } from '../projectCover/index.ts'
import { addPublishListener } from '../publishModule/index.ts'
import { addStoreListener } from '../storeModule/index.ts'
import { addSystemSettingListener } from '../systemSetting/index.ts'
import { addTTSListener } from '../ttsModule/index.ts'
import { addTemplateListener } from '../templateModule/index.ts'
import { addUpdateListener } from '../updateModule/index.ts'
import { addUploadListener } from '../uploadModule/index.ts'
import { registerWindowEvents } from '../window/registerWindowEvents.ts'
import { addKeyboradListener } from '../windowControls/index.ts'
import { getAppInfo } from './getAppInfo.ts'
import { addShellListener } from './addShellListener.ts'

type Context = { app: ShellApp; channels: ShellApp['channels']; window: ShellWindow }

/** In the order in which they are called. */
const LISTENERS: ((context: Context) => void)[] = [
  ({ app, channels }) => addSystemSettingListener(channels, () => getAppInfo(app)),
  ({ channels, window }) => registerWindowEvents(channels, window),
  ({ app, channels }) => addLeftPanelListener(channels, app.version),
  ({ channels, window }) => addKeyboradListener(channels, window),
  ({ channels, window }) => addHeaderListener(channels, window),
  ({ app, channels }) => addToolbarListener(channels, app.version),
  ({ channels, window }) => addUpdateListener(channels, window),
  ({ channels }) => addFileListener(channels),
  ({ app, window }) => addEditorListener(app, window),
  ({ channels }) => addBUGListener(channels),
  ({ channels }) => addOnlineServiceListener(channels),
  ({ app, channels }) => addUploadListener(channels, app.secrets),
  ({ app, channels, window }) => addTemplateListener(channels, window, app.secrets),
  ({ channels }) => addLoggerListener(channels),
  ({ app, channels }) => addPublishListener(channels, app.openOffscreen),
  ({ channels }) => addShellListener(channels),
  ({ app, channels }) => addConvertListener(channels, app.version),
  ({ channels }) => addPageListener(channels),
  ({ channels }) => addTTSListener(channels),
  ({ channels, window }) => addDialogListener(channels, window),
  ({ channels }) => addStoreListener(channels),
  ({ channels }) => addProjectCoverListener(channels),
  ({ channels }) => addGSListener(channels)
]

export function addAppListener(app: ShellApp, window: ShellWindow) {
  for (const addListener of LISTENERS) addListener({ app, channels: app.channels, window })
}
