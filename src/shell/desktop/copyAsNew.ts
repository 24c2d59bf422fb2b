import { randomUUID } from 'node:crypto'
import { constants, createReadStream } from 'node:fs'
import { chmod, copyFile, rename, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

/** Asked for once: while the system is asked, whatever else is being written would be open to everybody. */
const RIGHTS_OF_NEW_FILE = 0o666 & ~process.umask()

/**
 * Copies a file with the rights of a new one: the original may be locked or private, and its copy is to be changed and
 * read. What lay at the place is replaced whole, and never written into, since it may be a second name of another file.
 */
export async function copyAsNew(source: string, target: string) {
  // A stranger's link may lie wherever a name can be foreseen.
  const fresh = path.join(path.dirname(target), `.${randomUUID()}.part`)
  try {
    // Shares the blocks on file systems that can.
    await copyFile(source, fresh, constants.COPYFILE_FICLONE).catch(async (error) => {
      // It gives the copy the original's rights, too, which a disk that was mounted for everybody refuses.
      if (error.code !== 'EPERM') throw error
      await writeFile(fresh, createReadStream(source))
    })
    // File systems without permissions refuse this, and need none.
    await chmod(fresh, RIGHTS_OF_NEW_FILE).catch(() => {})
    await rename(fresh, target)
  } catch (error) {
    await rm(fresh, { force: true })
    throw error
  }
}
