import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { dateTimeText } from '@share/tools/time'
import { FOLDER_PATH } from '../filePath'

/** A new scratch folder; the caller removes it when done. */
export async function createTempDir(): Promise<string> {
  const { T_BASE_PATH } = FOLDER_PATH()
  await mkdir(T_BASE_PATH, { recursive: true })
  const day = dateTimeText().slice(0, 'YYYY-MM-DD'.length)
  for (let time = Date.now(); ; time++) {
    const dir = path.join(T_BASE_PATH, `temp-flip-${day}-${time}`)
    try {
      await mkdir(dir)
      return dir
    } catch (error) {
      // Another call of the same millisecond has it.
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
    }
  }
}
