import { createHash } from 'node:crypto'
import { readFile, rm } from 'node:fs/promises'
import path from 'node:path'
import { myBasename } from '@share/misc/pathNames.ts'
import { keepPagePicture, workingBook } from '../editorFolder/index.ts'
import { logger } from '../logger/index.ts'
import { FsUtils, replaceFile } from '../utils/index.ts'

/** The files that the editor has added to the book since its window was opened. */
const added = new Set<string>()

/** Stores the file of a form under the digest of its content. Gives its path from the editor's folder. */
export async function editorUpload(req: Request): Promise<string> {
  const file = (await req.formData()).get('file')
  if (!(file instanceof File)) throw new Error('PARAM_ERROR')
  const bytes = await file.bytes()
  const extension = myBasename(file.name).split('.').at(-1)
  const name = createHash('md5').update(bytes).digest('hex') + (extension ? `.${extension}` : '')
  const place = path.join(workingBook().FILES_EDITOR_EXTFILE_DIR, name)
  if (!(await FsUtils.ISEXIS_FILE(place))) added.add(place)
  await replaceFile(place, bytes)
  return `./files/extfile/${name}`
}

export async function savePageThumb(req: Request): Promise<string> {
  const { base64 } = await req.json()
  if (!base64 || typeof base64 !== 'string') throw new Error('PARAM_ERROR')
  return keepPagePicture(Buffer.from(base64.replace(/^data:image\/\w+;base64,/, ''), 'base64'))
}

/** A film that was tried and never saved must not travel with the project, nor be published. */
export async function removeUnusedUploads() {
  const files = [...added]
  added.clear()
  try {
    if (!files.length) return
    const saved = await readFile(workingBook().FILES_EDITOR_CONFIG_FILE, 'utf8')
    for (const file of files) if (!saved.includes(path.basename(file))) await rm(file, { force: true })
  } catch (error) {
    logger.warn('Unused files of the editor stay:', (error as Error).message)
  }
}
