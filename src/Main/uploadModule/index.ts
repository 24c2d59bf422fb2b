import { ErrorReturnData, ReturnData } from '@share/misc/returnData'
import type { Channels } from '../channels'
import { getUploadFileList } from './getUploadFileList'

export function addUploadListener(channels: Channels) {
  channels.handle('GET_DIR_LIST', (_window, folder: string) =>
    getUploadFileList(folder).then(
      (files) => new ReturnData(files),
      (error: Error) => new ErrorReturnData(error.message)
    )
  )
}
