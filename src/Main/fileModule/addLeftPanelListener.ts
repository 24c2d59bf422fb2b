import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { MessageTypes } from '@share/communicationTypes/messageTypes.ts'
import { ReturnData } from '@share/misc/returnData.ts'
import { writeInConfigJs } from '../bookFiles/index.ts'
import type { Channels } from '../channels.ts'
import { FILE_PATH } from '../filePath/index.ts'
import { getNodeNetwork } from '../localServer/index.ts'
import { logger } from '../logger/index.ts'
import { dealChangeTemplate } from '../templateModule/index.ts'
import { failedWith } from '../utils/index.ts'
import { dealReadConfigJs } from './checkBookConfig.ts'
import { openHTML } from './importHTML.ts'
import { openVdpk } from './importVdpk.ts'

export function addLeftPanelListener(channels: Channels, appVersion: string) {
  const answer = (work: () => Promise<unknown>, failure?: string) =>
    work().then(
      (data) => new ReturnData(data),
      (error: Error) => {
        if (failure) logger.error(`${failure}:`, error.message)
        return failedWith(error, failure)
      }
    )

  channels.handle(MessageTypes.UNDATE_CONFIG, (_window, book: BookConfigProto) =>
    answer(async () => {
      await writeInConfigJs(book, FILE_PATH().CONFIG_JS_PATH)
      return true
    }, 'fail to update config js')
  )
  channels.handle(MessageTypes.DO_CHANGE_TEMPLATE, (_window, templateKey: string, book?: BookConfigProto) =>
    answer(async () => {
      await dealChangeTemplate(templateKey, book)
      return true
    }, 'fail to change template')
  )
  channels.handle(MessageTypes.READ_CONFIG_JS, () => answer(dealReadConfigJs, 'fail to read config js'))
  channels.handle(MessageTypes.GET_BOOK, () => answer(dealReadConfigJs, 'FAIL_TO_GET_BOOK_INFORMATION'))
  channels.handle(MessageTypes.GET_NODE_NETWORK, () => new ReturnData(getNodeNetwork()))
  channels.handle(MessageTypes.IMPORT_VDPK, (_window, vdpkPath: string) => answer(() => openVdpk(vdpkPath)))
  channels.handle(MessageTypes.IMPORT_HTML, (_window, htmlDir: string) => openHTML(htmlDir, appVersion))
}
