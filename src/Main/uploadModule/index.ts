import { MessageTypes } from '@share/communicationTypes/messageTypes.ts'
import { ReturnData } from '@share/misc/returnData.ts'
import type { SignInRequest } from '@share/moduleTypes/account.ts'
import type { UploadEnd, UploadPreparation, UploadStart } from '@share/moduleTypes/upload.ts'
import type { Channels } from '../channels.ts'
import { logger } from '../logger/index.ts'
import { failedWith } from '../utils/index.ts'
import { BookRequests } from './BookRequests.ts'
import { createUploadFolder, removeLastUploadFolder } from './createUploadFolder.ts'
import { decode, type Protection } from './credentials.ts'
import { getUploadFileList } from './getUploadFileList.ts'
import { signIn } from './signIn.ts'
import { startUpload } from './startUpload.ts'

const reply = <Data>(work: Promise<Data>) => work.then((data) => new ReturnData(data), failedWith)

export function addUploadListener(channels: Channels, secrets: Protection) {
  const requests = new BookRequests(secrets)
  const handleStep = <Params>(channel: MessageTypes, step: (params: Params) => Promise<ReturnData>) =>
    channels.handle(channel, (_window, params: Params) => {
      logger.info(channel)
      return step(params)
    })

  channels.handle(MessageTypes.SIGN_IN, async (_window, account: SignInRequest) => {
    const outcome = await signIn(account)
    if (outcome.status !== 1) logger.error(outcome.msg)
    return outcome
  })
  handleStep(MessageTypes.UPLOAD_BEFORE, (params: UploadPreparation) =>
    reply(createUploadFolder(params).then((uploadDir) => ({ uploadDir })))
  )
  handleStep(MessageTypes.UPLOAD_START, (params: UploadStart) => startUpload(requests, params))
  handleStep(MessageTypes.UPLOAD_END, (params: UploadEnd) => requests.endUpload(params))
  handleStep(MessageTypes.UPLOAD_CANCEL, (bookId: number) => requests.cancelUploadBook(bookId))
  channels.on(MessageTypes.UPLOAD_CLEAR, removeLastUploadFolder)
  channels.handle('GET_DIR_LIST', (_window, folder: string) => reply(getUploadFileList(folder)))
  channels.handle('ENCODE_SECRET', (_window, text: string) => reply(secrets.protect(text)))
  channels.handle('DECODE_SECRET', (_window, text: string) => reply(decode(secrets, text)))
}
