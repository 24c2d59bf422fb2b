import type { AppInfo } from '@share/settings/userPreferences.ts'
import type { ShellApp } from '../../shell/index.ts'

export const getAppInfo = ({ name, version, folder, exePath, folders }: ShellApp): AppInfo => ({
  appName: name,
  appVersion: version,
  appPath: folder,
  tempPath: folders.getPath('temp'),
  homePath: folders.getPath('home'),
  appDataPath: folders.getPath('appData'),
  userDataPath: folders.getPath('userData'),
  exePath
})
