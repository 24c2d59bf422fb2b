import { findTempDirs } from '../bookSkeleton/index.ts'
import { FOLDER_PATH } from '../filePath/index.ts'
import { FsUtils } from '../utils/index.ts'

/** Deletes the scratch folders that earlier runs have left behind. Nobody waits for it. */
export function removeTemplateFolder() {
  const { TEMPDIR_PATH, BATCH_PATH, BATCH_PDFOUTPUT_PATH, PLUGIN_PATH, PAGECUT_PATH } = FOLDER_PATH()
  const named = [TEMPDIR_PATH, BATCH_PATH, BATCH_PDFOUTPUT_PATH, PLUGIN_PATH, PAGECUT_PATH]
  for (const folder of [...named, ...findTempDirs()]) FsUtils.DELEET_FILE(folder).catch(() => {})
}
