import { rm } from 'node:fs/promises'
import { findTempDirs } from '../bookSkeleton/index.ts'
import { FOLDER_PATH } from '../filePath/index.ts'
import { logger } from '../logger/index.ts'

/** Deletes the scratch folders that earlier runs have left behind. Nobody waits for it. */
export function removeTemplateFolder() {
  const { TEMPDIR_PATH, BATCH_PATH, BATCH_PDFOUTPUT_PATH, PLUGIN_PATH, PAGECUT_PATH } = FOLDER_PATH()
  const named = [TEMPDIR_PATH, BATCH_PATH, BATCH_PDFOUTPUT_PATH, PLUGIN_PATH, PAGECUT_PATH]
  for (const folder of [...named, ...findTempDirs()]) {
    rm(folder, { recursive: true, force: true }).catch((error) => logger.error(error))
  }
}
