export interface DownloadAttachment {
  /** The stored copy inside the book folder. */
  file: string
  name: string
  size: number | string
}

/** What readers may download. */
export class BookDownloadConfigClass {
  /** `isOriginPath`: the book's own PDF at `url`; otherwise the web address `urlOnlink`. */
  pdf = { isOriginPath: true, url: '', urlOnlink: '' }
  isDownloadProject = false
  isDownloadAttach = false
  attachments: DownloadAttachment[] = []
  hideDownloadSinglePage = true
}
