import path from 'node:path'
import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import { TEMPLATE_EXISTS } from '@share/moduleTypes/myTemplate.ts'
import type { Secrets, ShellWindow } from '../../shell/index.ts'
import { screenShot } from '../screenshot/index.ts'
import type { Channels } from '../channels.ts'
import type { OpenOffscreen } from '../editorFolder/index.ts'
import { FOLDER_PATH } from '../filePath/index.ts'
import { failedWith } from '../utils/index.ts'
import { saveTemplate } from './saveTemplate.ts'
import { changeTemplateList, deleteTemplate, readTemplateList, updateTemplate } from './templateList.ts'
import { exportTemplate, importTemplate, TemplateExistsError } from './templatePackage.ts'
import { useTemplate } from './useTemplate.ts'
import { writeDataUrl } from './writeDataUrl.ts'

const answer = <Data>(work: Promise<Data>, msg?: string) =>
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
  secrets: Secrets,
  openOffscreen: OpenOffscreen
) {
  channels.handle('MY_TEMPLATES_GET_LIST', () => answer(readTemplateList()))
  channels.handle('MY_TEMPLATES_UPDATE_LIST', (_from, list) =>
    answer(
      changeTemplateList(() => list).then(() => ({})),
      'update template list success'
    )
  )
  channels.handle('MY_TEMPLATES_UPDATE', (_from, templateKey, change) =>
    answer(
      updateTemplate(templateKey, change).then(() => ({})),
      'update template success'
    )
  )
  channels.handle('DEL_MY_TEMPTALE', (_from, entry) =>
    answer(
      deleteTemplate(entry).then(() => ''),
      'delete template success'
    )
  )
  channels.handle('SAVE_MY_TEMPTALE', (_from, config, updateList) =>
    answer(saveTemplate(config, updateList ?? true, secrets).then((newTemplate) => ({ newTemplate })))
  )
  channels.handle('EXPORT_MY_TEMPLATE', (_from, entry, filePath, removeTemp) =>
    answer(
      exportTemplate(entry, filePath, removeTemp ?? true, secrets).then(() => ({ filePath })),
      'export template success'
    )
  )
  channels.handle('IMPORT_MY_TEMPLATE', (_from, zipPath) =>
    answer(importTemplate(zipPath, secrets).then((templateConfig) => ({ templateConfig })))
  )
  channels.handle('USE_MY_TEMPTALE', (_from, entry, parts) =>
    answer(useTemplate(entry, parts, secrets, openOffscreen))
  )
  channels.handle('PAGE_CAPTURE', (_from, rect) =>
    answer(screenShot(window, path.join(FOLDER_PATH().TEMPDIR_PATH, `${Date.now()}.png`), rect))
  )
  channels.handle('SAVE_QRCODE', (_from, dataUrl, file) =>
    answer(
      writeDataUrl(dataUrl, file).then(() => true),
      'save qrcode success'
    )
  )
}
