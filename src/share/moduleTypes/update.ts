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
