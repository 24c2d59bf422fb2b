import { constants } from 'node:fs'
import fs from 'node:fs/promises'
import path from 'node:path'
import { logger } from '../logger/index.ts'

/** Runs a file operation; a failure is logged and raised with one form of message. */
async function named<T>(name: string, operation: () => Promise<T>): Promise<T> {
  try {
    return await operation()
  } catch (error) {
    const message = `${name} FAIL! ${(error as Error).message}`
    logger.error(message)
    throw new Error(message, { cause: error })
  }
}

export const FsUtils = {
  /** A file, or a folder with all its contents; existing files are overwritten. */
  COPY_FILE: (source: string, target: string) =>
    named('COPY_FILE', () =>
      // Shares the blocks on file systems that can.
      fs.cp(source, target, { recursive: true, force: true, mode: constants.COPYFILE_FICLONE })
    ),

  GET_FILES_LIST: (folder: string) => named('GET_FILES_LIST', () => fs.readdir(folder)),

  /** A file, or a folder with all its contents. */
  DELEET_FILE: (target: string) =>
    named('DELEET_FILE', () => fs.rm(target, { recursive: true, force: true, maxRetries: 3 })),

  EMPTY_DIR: (folder: string) =>
    named('EMPTY_DIR', async () => {
      await fs.mkdir(folder, { recursive: true })
      const names = await fs.readdir(folder)
      await Promise.all(
        names.map((name) => fs.rm(path.join(folder, name), { recursive: true, force: true, maxRetries: 3 }))
      )
    }),

  ENSURE_DIR: (folder: string) =>
    named('ENSURE_DIR', async () => {
      await fs.mkdir(folder, { recursive: true })
    }),

  /** Leaves an existing file as it is. */
  CREATE_FILE: (file: string) =>
    named('CREATE_FILE', async () => {
      await fs.mkdir(path.dirname(file), { recursive: true })
      await (await fs.open(file, 'a')).close()
    }),

  ISEXIS_FILE: (target: string) =>
    named('ISEXIS_FILE', () =>
      fs.access(target).then(
        () => true,
        () => false
      )
    ),

  READ_FILE: (file: string) => named('READ_FILE', () => fs.readFile(file))
}
