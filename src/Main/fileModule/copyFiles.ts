import { constants } from 'node:fs'
import { copyFile, link, mkdir, readdir, rm } from 'node:fs/promises'
import path from 'node:path'
import { logger } from '../logger'
import { placeInside } from '../utils'

/** Puts a file at a place whose folder exists; what lay there goes. */
export type PlaceFile = (source: string, target: string) => Promise<void>

/** For copies that outlive the working book. */
export const copyOver: PlaceFile = async (source, target) => {
  // Removed first: writing into a file that is a second name of another would change both.
  await rm(target, { force: true })
  await copyFile(source, target, constants.COPYFILE_FICLONE)
}

/**
 * For a scratch copy that is only read: a second name for the same file costs no time and no space. File systems
 * without second names get a copy.
 */
export const linkOver: PlaceFile = async (source, target) => {
  await rm(target, { force: true })
  await link(source, target).catch(() => copyOver(source, target))
}

export async function placeFolder(source: string, target: string, placeFile: PlaceFile) {
  await mkdir(target, { recursive: true })
  for (const entry of await readdir(source, { withFileTypes: true })) {
    const [from, to] = [source, target].map((folder) => path.join(folder, entry.name))
    if (entry.isDirectory()) await placeFolder(from, to, placeFile)
    else if (entry.isFile()) await placeFile(from, to)
  }
}

/** Has nothing to do with the file at hand. To go on would leave out whatever comes next. */
const DISK_FAILURES = ['ENOSPC', 'EDQUOT', 'EIO']

/** One file that can't be copied is logged, and the copy goes on without it. A full or broken disk ends the copy. */
export function passOver(failure: string, error: NodeJS.ErrnoException) {
  logger.error(failure, error.message)
  if (DISK_FAILURES.includes(error.code ?? '')) throw error
}

/** Copies a file that a book names into another folder, and tells whether it is there. */
export async function placeNamedFile(
  { from, to, placeFile }: { from: string; to: string; placeFile: PlaceFile },
  name: string,
  newName: string,
  failure: string
): Promise<boolean> {
  const [source, target] = [placeInside(from, name), placeInside(to, newName)]
  try {
    if (!source || !target) throw new Error('The path leaves the book.')
    await mkdir(path.dirname(target), { recursive: true })
    await placeFile(source, target)
    return true
  } catch (error) {
    passOver(`${failure}${source ?? name} - ${target ?? newName}`, error as Error)
    return false
  }
}
