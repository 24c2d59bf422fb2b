import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { FOLDER_PATH } from '../filePath/index.ts'
import { remove, zipFolder } from '../utils/index.ts'

/** Packs what `stage` puts into an empty folder. */
export async function zipStaged(zipPath: string, stage: (folder: string) => Promise<void>) {
  const staging = path.join(FOLDER_PATH().ERROR_PATH, '_t')
  const clear = () => remove(staging)
  // What a crash has left there would be sent along.
  await clear()
  await mkdir(staging, { recursive: true })
  try {
    await stage(staging)
    await zipFolder(staging, zipPath)
  } finally {
    await clear()
  }
}
