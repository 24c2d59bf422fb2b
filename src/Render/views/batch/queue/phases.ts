/** The three phases of a run. Each gives its result or fails; once `stop` is aborted it fails, unless it was too late. */
import type { ConvertTaskRequest } from '@share/moduleTypes/convert.ts'
import type { PublishRequest } from '@share/moduleTypes/publish.ts'
import type { UploadPreparation } from '@share/moduleTypes/upload.ts'
import { watch } from 'vue'
import {
  cancelConvert,
  createConvertTask,
  endConvert,
  getConvertProgress,
  startConvert
} from '@render/views/import/index.ts'
import {
  cancelPublish,
  createPublishTask,
  endPublish,
  getPublishProgress,
  startPublish
} from '@render/views/publish/index.ts'
import { UploadRun, UploadState } from '@render/views/upload/index.ts'

export interface Phase {
  stop: AbortSignal
  /** 0 to 100. */
  onProgress: (progress: number) => void
}

interface TaskClient<Data> {
  create(): Promise<string>
  start(taskId: string): void
  poll(
    taskId: string,
    onProgress: Phase['onProgress']
  ): Promise<{ data?: Data; errMsg: string; reason?: string }>
  cancel(taskId: string): void
  end(taskId: string): void
}

async function follow<Data>(client: TaskClient<Data>, { stop, onProgress }: Phase): Promise<Data> {
  stop.throwIfAborted()
  const taskId = await client.create()
  const cancel = () => client.cancel(taskId)
  stop.addEventListener('abort', cancel)
  try {
    stop.throwIfAborted()
    client.start(taskId)
    const { data, errMsg, reason } = await client.poll(taskId, onProgress)
    if (!data) throw new Error(errMsg, { cause: reason })
    return data
  } finally {
    stop.removeEventListener('abort', cancel)
    client.end(taskId)
  }
}

export const convert = (request: ConvertTaskRequest, phase: Phase) =>
  follow(
    {
      create: () => createConvertTask(request),
      start: startConvert,
      poll: getConvertProgress,
      cancel: cancelConvert,
      end: endConvert
    },
    phase
  )

export const publish = (request: PublishRequest, bookDir: string, phase: Phase) =>
  follow(
    {
      create: () => createPublishTask(request, bookDir),
      start: startPublish,
      poll: getPublishProgress,
      cancel: cancelPublish,
      end: endPublish
    },
    phase
  )

/** Makes a new online book and gives its address. */
export async function upload(params: UploadPreparation, pageLength: number, { stop, onProgress }: Phase) {
  stop.throwIfAborted()
  const run = new UploadRun()
  const unwatch = watch(() => run.shown.progressNum, onProgress)
  const cancel = () => run.shown.uploadStatus !== UploadState.completing && run.cancel()
  stop.addEventListener('abort', cancel)
  try {
    const address = await run.start(params, { isReplace: false, replaceBookId: 0, pageLength })
    if (address === undefined) throw stop.reason
    return address
  } finally {
    stop.removeEventListener('abort', cancel)
    unwatch()
  }
}
