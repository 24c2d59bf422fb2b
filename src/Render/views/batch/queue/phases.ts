/** The three phases of a run. Each gives its result or fails; once `stop` is aborted it fails, unless it was too late. */
import type { ConvertTaskRequest } from '@share/moduleTypes/convert.ts'
import type { PublishOutputInfo } from '@share/moduleTypes/publish.ts'
import type { UploadPreparation } from '@share/moduleTypes/upload.ts'
import { watch } from 'vue'
import { runTask, type MainTask, type TaskState } from '@render/commonUtils/runTask.ts'
import { cancelConvert, conversion } from '@render/views/import/index.ts'
import { cancelPublish, publication } from '@render/views/publish/index.ts'
import { UploadRun, UploadState } from '@render/views/upload/index.ts'

export interface Phase {
  stop: AbortSignal
  /** 0 to 100. */
  onProgress: (progress: number) => void
}

async function follow<Data>(
  task: MainTask<TaskState & { data?: Data; errMsg: string; reason?: string }>,
  cancelTask: (taskId: string) => void,
  { stop, onProgress }: Phase
): Promise<Data> {
  stop.throwIfAborted()
  let cancel = () => {}
  const onCreated = (taskId: string) => {
    stop.throwIfAborted()
    cancel = () => cancelTask(taskId)
    stop.addEventListener('abort', cancel)
  }
  try {
    const { data, errMsg, reason } = await runTask(task, { onCreated, onProgress })
    if (!data) throw new Error(errMsg, { cause: reason })
    return data
  } finally {
    stop.removeEventListener('abort', cancel)
  }
}

export const convert = (request: ConvertTaskRequest, phase: Phase) =>
  follow(conversion(request), cancelConvert, phase)

export const publish = (outputInfo: PublishOutputInfo, bookDir: string, phase: Phase) =>
  follow(publication(outputInfo, bookDir), cancelPublish, phase)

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
