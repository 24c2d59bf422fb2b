import { hostFileApi } from './hostServices.ts'

/** A file dropped onto the window. */
export class FileLike {
  readonly path: string
  readonly size: number
  readonly name: string
  /** The media type that the drag reports. */
  readonly type: string

  constructor(file: File) {
    this.path = hostFileApi.getFilePath(file).path
    this.size = file.size
    this.name = file.name
    this.type = file.type
  }
}
