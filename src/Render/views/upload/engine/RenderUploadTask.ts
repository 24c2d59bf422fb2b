import type { CreateBookReturnType, UploadStartResult } from '@share/moduleTypes/upload.ts'
import { ERROR_UPLOAD_MSG } from '@share/moduleTypes/uploadErrors.ts'
import { limit } from '@share/tools/limit.ts'
import { uniqueId } from '@share/tools/uniqueId.ts'
import { recordError } from '@render/commonUtils/recordError.ts'
import { useFormToUplad } from './useFormToUplad.ts'

export type UploadStatus = 'prepare' | 'uploading' | 'success' | 'fail' | 'cancel' | 'pause'

const STATUS_AFTER = { cancel: 'cancel', pause: 'pause', error: 'fail' } as const

export type StopType = keyof typeof STATUS_AFTER

/** One limit for all books of the window. */
const limiter = limit(300)

/** One book on its way to the storage. */
export class RenderUploadTask {
  readonly taskId = uniqueId('upload_')
  readonly uploadData?: CreateBookReturnType
  status: UploadStatus = 'prepare'
  /** Below the upload folder, from its separator on. */
  lastUploadingFile = ''
  private readonly uploadDir: string
  private readonly fileList: string[]
  private readonly uploaded = new Set<string>()
  /** Of the present run: what a stopped run has left waiting stays stopped when the task goes on. */
  private abortControl = new AbortController()

  constructor({ uploadData, uploadDir, uploadList }: UploadStartResult) {
    this.uploadData = uploadData
    this.uploadDir = uploadDir
    this.fileList = uploadList
  }

  get progress() {
    return this.fileList.length ? Math.floor((this.uploaded.size * 100) / this.fileList.length) : 0
  }

  /** Posts the files that aren't stored yet. The first one that fails ends the book; a stop has the last word. */
  async startUpload(): Promise<UploadStatus> {
    const { signal } = (this.abortControl = new AbortController())
    this.status = 'uploading'
    try {
      const grant = this.uploadData
      if (!grant) throw new Error(ERROR_UPLOAD_MSG.上传任务不合法)
      const waiting = this.fileList.filter((file) => !this.uploaded.has(file))
      await Promise.all(waiting.map((file) => limiter(() => this.post(file, grant, signal))))
      if (!signal.aborted) this.status = 'success'
    } catch (error) {
      if (!signal.aborted) {
        recordError(ERROR_UPLOAD_MSG.上传失败, 'error', (error as Error).message)
        this.stopUpload('error')
      }
    }
    return this.status
  }

  stopUpload(stopType: StopType) {
    this.status = STATUS_AFTER[stopType]
    this.abortControl.abort()
  }

  private async post(file: string, grant: CreateBookReturnType, signal: AbortSignal) {
    if (signal.aborted) return
    const relativePath = file.slice(this.uploadDir.length)
    await useFormToUplad(file, grant, relativePath, signal)
    this.uploaded.add(file)
    this.lastUploadingFile = relativePath
  }
}
