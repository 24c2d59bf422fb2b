import type { ConvertProgressInfo } from '@share/moduleTypes/convert.ts'
import { logger } from '../logger/index.ts'
import { TaskList } from '../utils/index.ts'
import type { ConvertBase } from './convertBase.ts'
import { ERROR_CONVERT_MSG, ERROR_CONVERT_STATUS, errorText } from './convertErrors.ts'

/** The conversions that a window has created and not yet released. */
class ConvertFactory extends TaskList<ConvertBase> {
  async startConvert(taskId: string) {
    await this.foundTask(taskId)
      ?.start()
      .catch((error) => logger.error(errorText(error)))
  }

  async cancelConvert(taskId: string) {
    await this.foundTask(taskId)
      ?.cancel()
      .catch((error) => logger.error(errorText(error)))
  }

  /** A conversion that still runs is cancelled first. */
  override removeTask(taskId: string) {
    const task = this.foundTask(taskId)
    if (task?.status === 'converting') void this.cancelConvert(taskId)
    void task?.removeTemp()
    super.removeTask(taskId)
  }

  /** What a poll reads. An unknown conversion reads as failed, so that its poll comes to an end. */
  getTaskInfo(taskId: string): ConvertProgressInfo {
    const task = this.foundTask(taskId)
    if (!task) {
      const { 转换失败: errCode } = ERROR_CONVERT_STATUS
      return { progress: 0, status: 'fail', errCode, errMsg: ERROR_CONVERT_MSG.转换失败 }
    }
    const { progress, status, errorStatus, errorMsg, errorReason: reason, convertResult } = task
    const info = { progress, status, errCode: errorStatus, errMsg: errorMsg, ...(reason && { reason }) }
    return status === 'success' ? { ...info, data: convertResult } : info
  }
}

export const CONVERT_FACTORY = new ConvertFactory()
