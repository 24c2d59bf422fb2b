import { rm } from 'node:fs/promises'
import { FOLDER_PATH } from '../filePath'
import { logger } from '../logger'

/** Deletes the scratch folders that earlier runs have left behind. Nobody waits for it. */
export function removeTemplateFolder() {
  const { TEMPDIR_PATH, BATCH_PATH, BATCH_PDFOUTPUT_PATH, PLUGIN_PATH, PAGECUT_PATH } = FOLDER_PATH()
  for (const folder of [TEMPDIR_PATH, BATCH_PATH, BATCH_PDFOUTPUT_PATH, PLUGIN_PATH, PAGECUT_PATH]) {
    rm(folder, { recursive: true, force: true }).catch((error) => logger.error(error))
  }
}
