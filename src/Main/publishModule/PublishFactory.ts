import { logger } from '../logger'
import { TaskList } from '../utils'
import type { PublishTaskBase } from './PublishTaskBase'

/** The publications that a window has created and not yet released. */
export class PublishFactory extends TaskList<PublishTaskBase> {
  async startPublish(taskId: string) {
    await this.foundTask(taskId)?.start().catch(logMessage)
  }

  async cancelPublish(taskId: string) {
    await this.foundTask(taskId)?.cancel().catch(logMessage)
  }
}

const logMessage = (error: Error) => logger.error(error.message)

export const PUBLISH_FACTORY = new PublishFactory()
