import { MessageTypes } from '@share/communicationTypes/messageTypes.ts'
import { ReturnData } from '@share/misc/returnData.ts'
import type { Channels } from '../channels.ts'
import { logger } from '../logger/index.ts'
import { failedWith } from '../utils/index.ts'
import { replaceBookHasMediaEditor } from './annotations.ts'
import { deletePages, insertBook, pageChange, replaceBookPage } from './workers.ts'

export function addPageListener(channels: Channels) {
  const serve = (channel: MessageTypes, worker: (...args: never[]) => Promise<unknown>) =>
    channels.handle(channel, async (_window, ...args) => {
      try {
        return new ReturnData(await worker(...args))
      } catch (error) {
        logger.error(`ERROR IN ${channel} AND DETAIL: ${(error as Error).message}`)
        return failedWith(error as Error)
      }
    })

  serve(MessageTypes.MERGE_BOOK, insertBook)
  serve(MessageTypes.BEFORE_REPLACE_BOOK, replaceBookHasMediaEditor)
  serve(MessageTypes.REPLACE_BOOK, replaceBookPage)
  serve(MessageTypes.PAGE_EXCHANGE, pageChange)
  serve(MessageTypes.MULTI_DELETE_PAGES, deletePages)
}
