import type { Arguments, Reply, RequestName } from '@share/communicationTypes/messageTypes.ts'
import { ReturnData } from '@share/misc/returnData.ts'
import type { Channels } from '../channels.ts'
import { logger } from '../logger/index.ts'
import { failedWith } from '../utils/index.ts'
import { BookRequests } from './BookRequests.ts'
import { createUploadFolder, removeLastUploadFolder } from './createUploadFolder.ts'
import { decode, type Protection } from './credentials.ts'
import { getUploadFileList } from './getUploadFileList.ts'
import { signIn, signOut } from './signIn.ts'
import { startUpload } from './startUpload.ts'

const reply = <Data>(work: Promise<Data>) => work.then((data) => new ReturnData(data), failedWith)

export function addUploadListener(channels: Channels, secrets: Protection) {
  const requests = new BookRequests(secrets)
  const handleStep = <Name extends RequestName>(
    channel: Name,
    step: (...args: Arguments<Name>) => Promise<Reply<Name>>
  ) =>
    channels.handle(channel, (_window, ...args) => {
      logger.info(channel)
      return step(...args)
    })

  channels.handle('SIGN_IN', async (_window, account) => {
    const outcome = await signIn(account)
    if (outcome.status !== 1) logger.error(outcome.msg)
    return outcome
  })
  channels.on('SIGN_OUT', async (_window, secret) => {
    const token = await decode(secrets, secret)
    if (token) await signOut(token)
  })
  handleStep('UPLOAD_BEFORE', (params) =>
    reply(createUploadFolder(params).then((uploadDir) => ({ uploadDir })))
  )
  handleStep('UPLOAD_START', (params) => startUpload(requests, params))
  handleStep('UPLOAD_END', (params) => requests.endUpload(params))
  handleStep('UPLOAD_CANCEL', (bookId) => requests.cancelUploadBook(bookId))
  channels.on('UPLOAD_CLEAR', removeLastUploadFolder)
  channels.handle('GET_DIR_LIST', (_window, folder) => reply(getUploadFileList(folder, true)))
  channels.handle('ENCODE_SECRET', (_window, text) => reply(secrets.protect(text)))
  channels.handle('DECODE_SECRET', (_window, text) => reply(decode(secrets, text)))
}
