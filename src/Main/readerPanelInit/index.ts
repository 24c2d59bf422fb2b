/** Registers every channel of the main process. */
import type { ShellApp, ShellWindow } from '../../shell'
import { addFileListener } from '../addedFiles'
import { addHeaderListener } from '../capture'
import { addConvertListener, addGSListener } from '../convertModule'
import { addDialogListener } from '../dialogs'
import { addLeftPanelListener, addToolbarListener } from '../fileModule'
import { addLoggerListener } from '../logger'
import { addProjectCoverListener } from '../projectCover'
import { addPublishListener } from '../publishModule'
import { addStoreListener } from '../storeModule'
import { addSystemSettingListener } from '../systemSetting'
import { addUploadListener } from '../uploadModule'
import { registerWindowEvents } from '../window/registerWindowEvents'
import { addKeyboradListener } from '../windowControls'
import { getAppInfo } from './getAppInfo'
import { addShellListener } from './addShellListener'

type Context = { app: ShellApp; channels: ShellApp['channels']; window: ShellWindow }

/** In the order in which they are called. */
const LISTENERS: ((context: Context) => void)[] = [
  ({ app, channels }) => addSystemSettingListener(channels, () => getAppInfo(app)),
  ({ channels, window }) => registerWindowEvents(channels, window),
  ({ app, channels }) => addLeftPanelListener(channels, app.version),
  ({ channels, window }) => addKeyboradListener(channels, window),
  ({ channels, window }) => addHeaderListener(channels, window),
  ({ app, channels }) => addToolbarListener(channels, app.version),
  ({ channels }) => addFileListener(channels),
  ({ channels }) => addUploadListener(channels),
  ({ channels }) => addLoggerListener(channels),
  ({ channels }) => addPublishListener(channels),
  ({ channels }) => addShellListener(channels),
  ({ app, channels }) => addConvertListener(channels, app.version),
  ({ channels, window }) => addDialogListener(channels, window),
  ({ channels }) => addStoreListener(channels),
  ({ channels }) => addProjectCoverListener(channels),
  ({ channels }) => addGSListener(channels)
]

export function addAppListener(app: ShellApp, window: ShellWindow) {
  for (const addListener of LISTENERS) addListener({ app, channels: app.channels, window })
}
