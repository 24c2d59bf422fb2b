import { mkdir, stat } from 'node:fs/promises'
import path from 'node:path'
import { ASSISTANT_DIR_NAME, EXTFILE_DIR_NAME, FILES_DIR_NAME } from '@share/paths/folderNames'
import type { StoredFile } from '@share/moduleTypes/storedFile'
import { FOLDER_PATH } from '../filePath'
import { checkFile, fetchFileMd5, FsUtils } from '../utils'

/** Copies a file that the user adds into the working book, under a name made from its content. */
export async function storeFile(filePath: string, isVoice = false): Promise<StoredFile> {
  const kind = await checkFile(filePath)
  const fileName = `${await fetchFileMd5(filePath)}${Date.now()}.${kind}`
  const folder = isVoice ? ASSISTANT_DIR_NAME : EXTFILE_DIR_NAME
  const targetDir = path.join(FOLDER_PATH().FILES_PATH, folder)
  const { size } = await stat(filePath)
  await mkdir(targetDir, { recursive: true })
  await FsUtils.COPY_FILE(filePath, path.join(targetDir, fileName))
  return { fileSrc: `${FILES_DIR_NAME}/${folder}/${fileName}`, fileName, fileSize: size }
}
