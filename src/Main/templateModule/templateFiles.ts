/** The files that a template names, and their way between a book and a template. */
import { constants } from 'node:fs'
import { copyFile, mkdir } from 'node:fs/promises'
import path from 'node:path'
import { SOME_FILE_KEY } from '@share/book/fileSettings.ts'
import type { TemplateContent } from '@share/moduleTypes/myTemplate.ts'
import { inside } from './templateFolder.ts'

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

/** Copies files named from the folder `from` into `subfolder` of `to`, and has their fields name the copies. */
export async function carryFiles(fields: FileField[], from: string, to: string, subfolder: string) {
  const sources = fields.map(({ name }) => inside(from, name))
  await mkdir(path.join(to, subfolder), { recursive: true })
  for (const [index, source] of sources.entries()) {
    const name = `${subfolder}/${path.basename(source)}`
    await copyFile(source, path.join(to, name), constants.COPYFILE_FICLONE)
    fields[index].rename(name)
  }
}
