/** What the preferences dialog edits and `SettingsStoreTypes.SYSTEM_SETTING` keeps. */
export interface UserPreferences {
  temp_path: string
  /** Publish panels start with the options of the last publication. */
  output: boolean
  userData_path: string
  /** The working folder's path holds characters outside printable ASCII. */
  isPathError: boolean
  /** Free space beside `temp_path`, in gigabytes. */
  tempDiskSize: number
  autoUpdate: boolean
}

/** The bare reply of GET_SYSTEM_PATH_INFO. */
export interface SystemPathInfo {
  publicPath: string
  tempPath: string
  userDataPath: string
  appDataPath: string
  desktopPath: string
  downloadsPath: string
  documentsPath: string
}

/** The reply of GET_APP_INFO. */
export interface AppInfo {
  appName: string
  appVersion: string
  appPath: string
  tempPath: string
  homePath: string
  appDataPath: string
  userDataPath: string
  exePath: string
}

/** How far a new user has come in the tour of the program. */
export interface NewbieGuide {
  totalStep: number
  nowStep: number
  isNewCustomer: boolean
}

/** Bytes to gigabytes, cut to two decimals. */
export const byteToG = (bytes: number) => Math.floor((bytes / 1024 ** 3) * 100) / 100
