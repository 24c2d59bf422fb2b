import type { ConvertProgressInfo, ConvertTaskRequest } from '@share/moduleTypes/convert.ts'
import { askMain } from '@render/commonUtils/askMain.ts'
import { hostChannels } from '@render/commonUtils/hostServices.ts'
import { sleep } from '@render/commonUtils/sleep.ts'

// Every conversion goes through these five, in this order: create, start, poll until it has settled (it may be
// cancelled meanwhile), and end in every case.

/** Short, since a finished book waits for the next poll. */
const POLL_INTERVAL = 100

export async function createConvertTask(request: ConvertTaskRequest): Promise<string> {
  const { taskId } = await askMain<{ taskId: string }>('CONVERT_BEFORE', request)
  return taskId
}

export const startConvert = (taskId: string) => hostChannels.send('CONVERT_START', taskId)

/** Resolves when the task has settled, also as failed or cancelled. */
export async function getConvertProgress(
  taskId: string,
  getProgress: (progress: number) => void
): Promise<ConvertProgressInfo> {
  for (;;) {
    const info = await askMain<ConvertProgressInfo>('CONVERT_GET_PROGRESS', taskId)
    if (['success', 'fail', 'cancel'].includes(info.status)) return info
    getProgress(info.progress)
    await sleep(POLL_INTERVAL)
  }
}

export function cancelConvert(taskId: string) {
  hostChannels.send('CONVERT_CANCEL', taskId)
}

export const endConvert = (taskId: string) => hostChannels.send('CONVERT_END', taskId)
