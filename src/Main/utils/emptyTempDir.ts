import { FOLDER_PATH } from '../filePath/index.ts'
import { logger } from '../logger/index.ts'
import { FsUtils } from './FsUtils.ts'

/** Empties the converter's output and the working book; the folders stay. */
export async function emptyTempDir() {
  const { PDFOUTPUT_PATH, PROJECT_PATH } = FOLDER_PATH()
  for (const folder of [PDFOUTPUT_PATH, PROJECT_PATH]) {
    try {
      await FsUtils.EMPTY_DIR(folder)
    } catch (error) {
      logger.error('ERROR IN EMPTY_TEMP_DIR: ', (error as Error).message)
    }
  }
}
