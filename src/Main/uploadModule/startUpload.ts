import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import type { UploadStart } from '@share/moduleTypes/upload.ts'
import { ERROR_UPLOAD_MSG } from '@share/moduleTypes/uploadErrors.ts'
import { logger } from '../logger/index.ts'
import type { BookRequests } from './BookRequests.ts'
import { getUploadFileList } from './getUploadFileList.ts'

/** Lists the prepared folder and gets the service's grant for its files. The window posts them. */
export async function startUpload(requests: BookRequests, params: UploadStart) {
  const { uploadDir, isReplace, replaceBookId } = params
  const uploadList = await getUploadFileList(uploadDir).catch((error: Error) => logger.error(error))
  if (!uploadList) return new ErrorReturnData(ERROR_UPLOAD_MSG.创建书本失败)
  const grant = await (isReplace
    ? requests.replaceBook(params, replaceBookId)
    : requests.createOnlineBook(params))
  if (grant.status !== 1) return new ErrorReturnData(grant.msg, grant.status, grant.reason)
  return new ReturnData({ uploadData: grant.data, uploadDir, uploadList })
}
