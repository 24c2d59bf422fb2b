import path from 'node:path'
import { MessageTypes } from '@share/communicationTypes/messageTypes.ts'
import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import {
  TEMPLATE_EXISTS,
  type MyTemplateChange,
  type MyTemplateConfig,
  type MyTemplateEntry,
  type TemplatePart
} from '@share/moduleTypes/myTemplate.ts'
import type { Rect, Secrets, ShellWindow } from '../../shell/index.ts'
import { screenShot } from '../screenshot/index.ts'
import type { Channels } from '../channels.ts'
import { FOLDER_PATH } from '../filePath/index.ts'
import { failedWith } from '../utils/index.ts'
import { saveTemplate } from './saveTemplate.ts'
import { changeTemplateList, deleteTemplate, readTemplateList, updateTemplate } from './templateList.ts'
import { exportTemplate, importTemplate, TemplateExistsError } from './templatePackage.ts'
import { useTemplate } from './useTemplate.ts'
import { writeDataUrl } from './writeDataUrl.ts'

const answer = (work: Promise<unknown>, msg?: string) =>
  work.then(
    (data) => new ReturnData(data, 1, msg),
    (error: Error) =>
      error instanceof TemplateExistsError
        ? new ErrorReturnData(error.message, TEMPLATE_EXISTS)
        : failedWith(error)
  )

export function addTemplateListener(
  channels: Channels,
  window: Pick<ShellWindow, 'capture'>,
  secrets: Secrets
) {
  channels.handle(MessageTypes.MY_TEMPLATES_GET_LIST, () => answer(readTemplateList()))
  channels.handle('MY_TEMPLATES_UPDATE_LIST', (_from, list: MyTemplateEntry[]) =>
    answer(
      changeTemplateList(() => list).then(() => ({})),
      'update template list success'
    )
  )
  channels.handle('MY_TEMPLATES_UPDATE', (_from, templateKey: string, change: MyTemplateChange) =>
    answer(
      updateTemplate(templateKey, change).then(() => ({})),
      'update template success'
    )
  )
  channels.handle(MessageTypes.DEL_MY_TEMPTALE, (_from, entry: MyTemplateEntry) =>
    answer(
      deleteTemplate(entry).then(() => ''),
      'delete template success'
    )
  )
  channels.handle(MessageTypes.SAVE_MY_TEMPTALE, (_from, config: MyTemplateConfig, updateList?: boolean) =>
    answer(saveTemplate(config, updateList ?? true, secrets).then((newTemplate) => ({ newTemplate })))
  )
  channels.handle(
    'EXPORT_MY_TEMPLATE',
    (_from, entry: MyTemplateEntry, filePath: string, removeTemp?: boolean) =>
      answer(
        exportTemplate(entry, filePath, removeTemp ?? true, secrets).then(() => ({ filePath })),
        'export template success'
      )
  )
  channels.handle(MessageTypes.IMPORT_MY_TEMPLATE, (_from, zipPath: string) =>
    answer(importTemplate(zipPath, secrets).then((templateConfig) => ({ templateConfig })))
  )
  channels.handle(MessageTypes.USE_MY_TEMPTALE, (_from, entry: MyTemplateEntry, parts: TemplatePart[]) =>
    answer(useTemplate(entry, parts, secrets).then((templateConfig) => ({ templateConfig })))
  )
  channels.handle('PAGE_CAPTURE', (_from, rect: Rect) =>
    answer(screenShot(window, path.join(FOLDER_PATH().TEMPDIR_PATH, `${Date.now()}.png`), rect))
  )
  channels.handle('SAVE_QRCODE', (_from, dataUrl: string, file: string) =>
    answer(
      writeDataUrl(dataUrl, file).then(() => true),
      'save qrcode success'
    )
  )
}
