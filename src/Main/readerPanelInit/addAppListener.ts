/** Registers every channel of the main process. */
import type { ShellApp, ShellWindow } from '../../shell/index.ts'
import { addFileListener } from '../addedFiles/index.ts'
import { addHeaderListener } from '../screenshot/index.ts'
import { addConvertListener, addGSListener } from '../convertModule/index.ts'
import { addBUGListener } from '../diagnostics/index.ts'
import { addDialogListener } from '../dialogs/index.ts'
import { addEditorListener } from '../editor/index.ts'
import { addLeftPanelListener, addToolbarListener } from '../fileModule/index.ts'
import { addLoggerListener } from '../logger/index.ts'
import { addOnlineServiceListener } from '../onlineService/index.ts'
import { addPageListener } from '../pageOperations/index.ts'
import { addPublishListener } from '../publishModule/index.ts'
import { addStoreListener } from '../storeModule/index.ts'
import { addSystemSettingListener } from '../systemSetting/index.ts'
import { addTTSListener } from '../ttsModule/index.ts'
import { addTemplateListener } from '../templateModule/index.ts'
import { addUpdateListener } from '../updateModule/index.ts'
import { addUploadListener } from '../uploadModule/index.ts'
import { registerWindowEvents } from '../window/index.ts'
import { addKeyboradListener } from '../windowControls/index.ts'
import { getAppInfo } from './getAppInfo.ts'
import { addShellListener } from './addShellListener.ts'

export function addAppListener(app: ShellApp, window: ShellWindow) {
  const { channels } = app
  addSystemSettingListener(channels, () => getAppInfo(app))
  registerWindowEvents(channels, window)
  addLeftPanelListener(channels, app.version)
  addKeyboradListener(channels, window)
  addHeaderListener(channels, window)
  addToolbarListener(channels, app.version)
  addUpdateListener(channels, window)
  addFileListener(channels)
  addEditorListener(app, window)
  addBUGListener(channels)
  addOnlineServiceListener(channels)
  addUploadListener(channels, app.secrets)
  addTemplateListener(channels, window, app.secrets, app.openOffscreen)
  addLoggerListener(channels)
  addPublishListener(channels, app.openOffscreen)
  addShellListener(channels)
  addConvertListener(channels, app.version)
  addPageListener(channels, app.openOffscreen)
  addTTSListener(channels)
  addDialogListener(channels, window)
  addStoreListener(channels)
  addGSListener(channels)
}
