import { rename } from 'node:fs/promises'
import { replaceFile } from '@share/files/replaceFile.ts'

/**
 * Writes a list of the user's anew. An older one that makes no sense to `read` is kept beside it, for whoever wants to
 * save something from it; one that can't be reached stays.
 */
export async function replaceList(file: string, list: unknown, read: () => Promise<unknown>, mode?: number) {
  await read().catch(async (error: NodeJS.ErrnoException) => {
    if (!error.code) await rename(file, `${file}.damaged`)
    else if (error.code !== 'ENOENT') throw error
  })
  await replaceFile(file, JSON.stringify(list), mode)
}
