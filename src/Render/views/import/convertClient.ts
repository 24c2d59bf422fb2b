import type { ConvertProgressInfo, ConvertTaskRequest } from '@share/moduleTypes/convert.ts'
import { askMain } from '@render/commonUtils/askMain.ts'
import { hostChannels } from '@render/commonUtils/hostServices.ts'

// Every conversion goes through these five, in this order: create, start, poll until it has settled (it may be
// cancelled meanwhile), and end in every case.

const POLL_INTERVAL = 1000

/** Ends a poll's pause, by task. */
const wakeUps = new Map<string, () => void>()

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
    await pause(taskId)
  }
}

function pause(taskId: string) {
  return new Promise<void>((resolve) => {
    wakeUps.set(taskId, resolve)
    setTimeout(resolve, POLL_INTERVAL)
  }).finally(() => wakeUps.delete(taskId))
}

/** The poll asks again at once, so that the user sees the cancel take effect. */
export function cancelConvert(taskId: string) {
  hostChannels.send('CONVERT_CANCEL', taskId)
  wakeUps.get(taskId)?.()
}

export const endConvert = (taskId: string) => hostChannels.send('CONVERT_END', taskId)
