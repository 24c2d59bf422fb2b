import { MessageTypes } from '@share/communicationTypes/messageTypes.ts'
import type { ReturnData } from '@share/misc/returnData.ts'
import type { PublishProgressInfo, PublishRequest } from '@share/moduleTypes/publish.ts'
import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { askMain } from '@render/commonUtils/askMain.ts'
import { hostChannels } from '@render/commonUtils/hostServices.ts'
import type { MainTask } from '@render/commonUtils/runTask.ts'
import { sleep } from '@render/commonUtils/sleep.ts'

const POLL_MS = 1000

async function createPublishTask(params: PublishRequest, projectDir: string): Promise<string> {
  const { taskId } = await askMain<{ taskId?: string }>(MessageTypes.PUBLISH_BEFORE, params, projectDir)
  if (!taskId) throw new Error(`Books can't be published as "${params.type}".`)
  return taskId
}

const startPublish = (taskId: string) => hostChannels.send(MessageTypes.PUBLISH_START, taskId)
const endPublish = (taskId: string) => hostChannels.send(MessageTypes.PUBLISH_END, taskId)

/** Follows a publication to its end. */
async function getPublishProgress(
  taskId: string,
  onProgress: (progress: number) => void
): Promise<PublishProgressInfo> {
  for (let last = 0; ; await sleep(POLL_MS)) {
    const reply = await hostChannels.request<ReturnData<PublishProgressInfo>>(
      MessageTypes.PUBLISH_GET_PROGRESS,
      taskId
    )
    if (reply.status !== 1) {
      return { status: 'fail', progress: last, errCode: String(reply.status), errMsg: reply.msg }
    }
    const { status, progress } = reply.data
    if (status !== 'prepare' && status !== 'publishing') return reply.data
    last = progress
    onProgress(progress)
  }
}

export const cancelPublish = (taskId: string) => hostChannels.send(MessageTypes.PUBLISH_CANCEL, taskId)

/** The publication of a book folder; of the working book's when none is given. */
export const publication = (
  request: PublishRequest,
  projectDir = renderResourcePath.PROJECT_DIR
): MainTask<PublishProgressInfo> => ({
  create: () => createPublishTask(request, projectDir),
  start: startPublish,
  poll: getPublishProgress,
  end: endPublish
})
