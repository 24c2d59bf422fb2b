import type { PDFConvertOpts } from '@share/book/convertOptions.ts'
import { HtmlOptions } from '@share/moduleTypes/publish.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { onBeforeUnmount } from 'vue'
import { getStoreData } from '@render/commonUtils/storeData.ts'
import { usableIcon } from '@render/views/publish/index.ts'
import { BatchConvert } from './queue/BatchConvert.ts'

/** A dialog's own queue, with the conversion settings of the last batch. It stops when the dialog goes. */
export function useBatchTool(isBatchUpload = false) {
  const batchTool = new BatchConvert(isBatchUpload)
  onBeforeUnmount(() => batchTool.deleteAllTask())
  void Promise.all([
    getStoreData<PDFConvertOpts>(SettingsStoreTypes.BATCH_SET),
    getStoreData<string>(SettingsStoreTypes.ZIDE_SET)
  ]).then(([letters, direction]) => {
    Object.assign(batchTool.settings.convertParams, letters)
    batchTool.settings.isRightToLeft = direction === '1'
  })
  return batchTool
}

/** The HTML options that were last confirmed for a batch, else the first ones. */
export async function getDefaultPublishParams(): Promise<HtmlOptions> {
  const stored = await getStoreData<Partial<HtmlOptions>>(SettingsStoreTypes.BATCH_OUTPUT_SETHTML)
  return { ...new HtmlOptions(), ...(stored && { ...stored, htmlIcon: usableIcon(stored.htmlIcon) }) }
}
