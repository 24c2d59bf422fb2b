/** Where a saved template, or a project's panels, name files. */
import type { PanelContent } from '../moduleTypes/projectFile.ts'
import type { TemplateContent } from '../moduleTypes/myTemplate.ts'
import type { DownloadAttachment } from './BookDownloadConfigClass.ts'
import { SOME_FILE_KEY } from './fileSettings.ts'

/** A field that names a file. */
export interface FileField {
  name: string
  rename(name: string): void
}

function fileFields(record: object, keys: readonly string[]): FileField[] {
  const values = record as Record<string, unknown>
  return keys.flatMap((key) => {
    const name = values[key]
    return name && typeof name === 'string' ? [{ name, rename: (next: string) => (values[key] = next) }] : []
  })
}

export const settingFiles = ({ settings }: TemplateContent) =>
  fileFields(settings.settingsConfig, SOME_FILE_KEY)

const attachedFiles = (attachments: DownloadAttachment[]) =>
  attachments.flatMap((attachment) => fileFields(attachment, ['file']))

export const attachmentFiles = ({ settings }: TemplateContent) =>
  attachedFiles(settings.downloadconfig.attachments)

export const assistantFiles = ({ voiceAssistant }: Pick<TemplateContent, 'voiceAssistant'>) =>
  voiceAssistant.pageAssistantList.flatMap((page) =>
    fileFields(page, ['mp3FilePath', 'voiceFilePath', 'mp3LrcFilePath', 'voiceLrcFilePath'])
  )

export const panelFiles = (panels: PanelContent) => [
  ...assistantFiles(panels),
  ...attachedFiles(panels.attachments)
]
