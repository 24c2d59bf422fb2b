import type { ConvertProgressInfo } from '@share/moduleTypes/convert'
import { logger } from '../logger'
import type { ConvertBase } from './convertBase'
import { ERROR_CONVERT_MSG, ERROR_CONVERT_STATUS, errorText } from './convertErrors'

/** The conversion tasks from their creation to their release. */
export class ConvertFactory {
  taskList: ConvertBase[] = []

  addTask(task: ConvertBase) {
    this.taskList.push(task)
  }

  foundTaskIndex(taskId: string) {
    return this.taskList.findIndex((task) => task.taskId === taskId)
  }

  foundTask(taskId: string) {
    return this.taskList.find((task) => task.taskId === taskId)
  }

  /** A task that still runs is cancelled first. */
  removeTask(taskId: string) {
    const task = this.foundTask(taskId)
    if (!task) return
    if (task.status === 'converting') task.cancel()
    task.removeTemp().catch((error) => logger.error('fail to clean temp:', errorText(error)))
    this.taskList.splice(this.foundTaskIndex(taskId), 1)
  }

  getTaskProgress(taskId: string) {
    return this.foundTask(taskId)?.progress
  }

  /** What a poll reads. An unknown task reads as failed, so that its poll comes to an end. */
  getTaskInfo(taskId: string): ConvertProgressInfo {
    const task = this.foundTask(taskId)
    if (!task) {
      const { 转换失败: errCode } = ERROR_CONVERT_STATUS
      return { progress: 0, status: 'fail', errCode, errMsg: ERROR_CONVERT_MSG.转换失败 }
    }
    const { progress, status, errorStatus, errorMsg, convertResult } = task
    const info = { progress, status, errCode: errorStatus, errMsg: errorMsg }
    return status === 'success' ? { ...info, data: convertResult } : info
  }

  async startConvert(taskId: string) {
    try {
      await this.foundTask(taskId)?.start()
    } catch (error) {
      logger.error(errorText(error))
    }
  }

  cancelConvert(taskId: string) {
    try {
      this.foundTask(taskId)?.cancel()
    } catch (error) {
      logger.error(errorText(error))
    }
  }

  get allTaskFinish() {
    return this.taskList.every(({ status }) => status !== 'prepare' && status !== 'converting')
  }
  get someTaskFail() {
    return this.taskList.some(({ status }) => status === 'fail')
  }
  get allTaskSuccess() {
    return this.taskList.every(({ status }) => status === 'success')
  }
}

export const CONVERT_FACTORY = new ConvertFactory()
