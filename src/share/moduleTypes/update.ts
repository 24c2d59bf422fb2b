/** The release notes of one version, as the update dialog shows them. */
export class UpdateLog {
  /** Megabytes, without the unit. */
  size: string
  releasedTime: string
  version: string
  newTip: string[]
  improvement: string[]
  bugTip: string[]

  constructor(notes: Partial<UpdateLog> = {}) {
    this.size = notes.size ?? ''
    this.releasedTime = notes.releasedTime ?? ''
    this.version = notes.version ?? ''
    this.newTip = notes.newTip ?? []
    this.improvement = notes.improvement ?? []
    this.bugTip = notes.bugTip ?? []
  }
}

/** The last download of a new version, as `SettingsStoreTypes.DOWNLOAD_NOW` keeps it. */
export interface DownloadRecord {
  saveProPath: string
  url: string
  /** 1 while the whole package waits to be installed. */
  state: 0 | 1
  /** The installer in the package. */
  exeName: string
}

/** "cancel" is a download that has failed; one that the user has cancelled goes back to "no". */
export type DownloadStatus = 'no' | 'progressing' | 'completed' | 'cancel'

export interface DownloadOutcome {
  status: DownloadStatus
  /** The package's folder, once it is complete. */
  path: string
}
