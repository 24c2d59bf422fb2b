/** Where a saved template names files. */
import type { TemplateContent } from '../moduleTypes/myTemplate.ts'
import { SOME_FILE_KEY } from './fileSettings.ts'

/** A field that names a file. */
export interface FileField {
  name: string
  rename(name: string): void
}

function fileFields(record: object, keys: string[]): FileField[] {
  const values = record as Record<string, unknown>
  return keys.flatMap((key) => {
    const name = values[key]
    return name && typeof name === 'string' ? [{ name, rename: (next: string) => (values[key] = next) }] : []
  })
}

export const settingFiles = ({ settings }: TemplateContent) =>
  fileFields(settings.settingsConfig, SOME_FILE_KEY)

export const attachmentFiles = ({ settings }: TemplateContent) =>
  settings.downloadconfig.attachments.flatMap((attachment) => fileFields(attachment, ['file']))

export const assistantFiles = ({ voiceAssistant }: TemplateContent) =>
  voiceAssistant.pageAssistantList.flatMap((page) =>
    fileFields(page, ['mp3FilePath', 'voiceFilePath', 'mp3LrcFilePath', 'voiceLrcFilePath'])
  )
