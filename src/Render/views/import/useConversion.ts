import type { ConvertProgressInfo, ConvertTaskRequest } from '@share/moduleTypes/convert.ts'
import { ref } from 'vue'
import {
  cancelConvert,
  createConvertTask,
  endConvert,
  getConvertProgress,
  startConvert
} from './convertClient.ts'

/** Drives one conversion at a time for a dialog. */
export function useConversion() {
  const isShowLoading = ref(false)
  const convertProgress = ref(0)
  let convertTaskId = ''

  async function convert(request: ConvertTaskRequest): Promise<ConvertProgressInfo> {
    convertTaskId = ''
    convertProgress.value = 0
    isShowLoading.value = true
    try {
      convertTaskId = await createConvertTask(request)
      startConvert(convertTaskId)
      return await getConvertProgress(convertTaskId, (progress) => (convertProgress.value = progress))
    } catch (error) {
      const errMsg = (error as Error).message
      return { progress: convertProgress.value, status: 'fail', errCode: '', errMsg }
    } finally {
      isShowLoading.value = false
      if (convertTaskId) endConvert(convertTaskId)
    }
  }

  return { isShowLoading, convertProgress, convert, cancel: () => cancelConvert(convertTaskId) }
}
