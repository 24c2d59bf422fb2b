import { logger } from '../logger/index.ts'
import { TaskList } from '../utils/index.ts'
import type { PublishTaskBase } from './PublishTaskBase.ts'

/** The publications that a window has created and not yet released. */
export class PublishFactory extends TaskList<PublishTaskBase> {
  async startPublish(taskId: string) {
    // The task has recorded and logged its own failure.
    await this.foundTask(taskId)
      ?.start()
      .catch(() => {})
  }

  async cancelPublish(taskId: string) {
    await this.foundTask(taskId)?.cancel().catch(logMessage)
  }
}

const logMessage = (error: Error) => logger.error(error.message)

export const PUBLISH_FACTORY = new PublishFactory()
