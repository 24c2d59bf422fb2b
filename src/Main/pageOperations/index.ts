import type { Arguments, DataOf, DataRequestName, Reply } from '@share/communicationTypes/messageTypes.ts'
import { ReturnData } from '@share/misc/returnData.ts'
import type { Channels } from '../channels.ts'
import type { OpenOffscreen } from '../editorFolder/index.ts'
import { logger } from '../logger/index.ts'
import { failedWith } from '../utils/index.ts'
import { replaceBookHasMediaEditor } from './annotations.ts'
import { deletePages, insertBook, pageChange, replaceBookPage } from './workers.ts'

export function addPageListener(channels: Channels, openOffscreen: OpenOffscreen) {
  const serve = <Name extends DataRequestName>(
    channel: Name,
    worker: (...args: Arguments<Name>) => Promise<DataOf<Name>>
  ) =>
    channels.handle(channel, async (_window, ...args) => {
      try {
        return new ReturnData(await worker(...args)) as Reply<Name>
      } catch (error) {
        logger.error(`ERROR IN ${channel} AND DETAIL: ${(error as Error).message}`)
        return failedWith(error as Error) as Reply<Name>
      }
    })

  serve('MERGE_BOOK', insertBook)
  serve('BEFORE_REPLACE_BOOK', replaceBookHasMediaEditor)
  serve('REPLACE_BOOK', (request) => replaceBookPage(request, openOffscreen))
  serve('PAGE_EXCHANGE', pageChange)
  serve('MULTI_DELETE_PAGES', deletePages)
}
