import { logger } from '../logger'
import type { PublishTaskBase } from './PublishTaskBase'

/** The publications that a window has created and not yet released. */
export class PublishFactory {
  readonly taskList: PublishTaskBase[] = []

  addTask(task: PublishTaskBase) {
    this.taskList.push(task)
  }

  foundTaskIndex(taskId: string) {
    return this.taskList.findIndex((task) => task.taskId === taskId)
  }

  foundTask(taskId: string) {
    return this.taskList.find((task) => task.taskId === taskId)
  }

  removeTask(taskId: string) {
    const index = this.foundTaskIndex(taskId)
    if (index >= 0) this.taskList.splice(index, 1)
  }

  getTaskProgress(taskId: string) {
    return this.foundTask(taskId)?.progress
  }

  async startPublish(taskId: string) {
    await this.foundTask(taskId)?.start().catch(logMessage)
  }

  async cancelPublish(taskId: string) {
    await this.foundTask(taskId)?.cancel().catch(logMessage)
  }

  get allTaskFinish() {
    return this.taskList.every(({ status }) => status !== 'prepare' && status !== 'publishing')
  }

  get someTaskFail() {
    return this.taskList.some(({ status }) => status === 'fail')
  }

  get allTaskSuccess() {
    return this.taskList.every(({ status }) => status === 'success')
  }
}

const logMessage = (error: Error) => logger.error(error.message)

export const PUBLISH_FACTORY = new PublishFactory()
