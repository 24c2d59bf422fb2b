import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import type { Channels } from '../channels.ts'
import { getUploadFileList } from './getUploadFileList.ts'

export function addUploadListener(channels: Channels) {
  channels.handle('GET_DIR_LIST', (_window, folder: string) =>
    getUploadFileList(folder).then(
      (files) => new ReturnData(files),
      (error: Error) => new ErrorReturnData(error.message)
    )
  )
}
