import { constants } from 'node:fs'
import { copyFile, link, mkdir, readdir, rm, stat } from 'node:fs/promises'
import path from 'node:path'
import { logger } from '../logger/index.ts'
import { placeInside } from '../utils/index.ts'

const codeOf = (error: unknown) => (error as NodeJS.ErrnoException).code ?? ''

/** Puts a file at a place whose folder exists; what lay there goes. */
export type PlaceFile = (source: string, target: string) => Promise<void>

/** For copies that outlive the working book. */
export const copyOver: PlaceFile = async (source, target) => {
  const copy = () => copyFile(source, target, constants.COPYFILE_FICLONE | constants.COPYFILE_EXCL)
  await copy().catch(async (error) => {
    if (codeOf(error) !== 'EEXIST') throw error
    // Never written into: it may be a second name of another file.
    await rm(target, { force: true })
    await copy()
  })
}

/**
 * For a scratch copy that is only read: a second name for the same file costs no time and no space. File systems
 * without second names get a copy.
 */
export const linkOver: PlaceFile = (source, target) =>
  link(source, target).catch(() => copyOver(source, target))

export async function placeFolder(source: string, target: string, placeFile: PlaceFile) {
  await mkdir(target, { recursive: true })
  for (const entry of await readdir(source, { withFileTypes: true })) {
    const [from, to] = [source, target].map((folder) => path.join(folder, entry.name))
    if (entry.isDirectory()) await placeFolder(from, to, placeFile)
    else if (entry.isFile()) await placeFile(from, to)
  }
}

/** A file that a book names and its folder doesn't hold, and the name that its copy would have had. */
export interface MissingFile {
  name: string
  newName: string
}

/** From one book folder into another. */
export interface CopyWay {
  from: string
  to: string
  placeFile: PlaceFile
  /** Filled as the copy goes on. */
  missing: MissingFile[]
}

/**
 * Copies a file that a book names into another folder, and tells whether it is there. Only a source that is missing is
 * passed over; any other failure ends the copy.
 */
export async function placeNamedFile(
  { from, to, placeFile, missing }: CopyWay,
  name: string,
  newName: string,
  failure: string
): Promise<boolean> {
  const [source, target] = [placeInside(from, name), placeInside(to, newName)]
  if (!source || !target) {
    logger.error(`${failure}${name} - ${newName}`, 'The path leaves the book.')
    return false
  }
  try {
    await placeFile(source, target).catch(async (error) => {
      if (codeOf(error) !== 'ENOENT') throw error
      await mkdir(path.dirname(target), { recursive: true })
      await placeFile(source, target)
    })
    return true
  } catch (error) {
    logger.error(`${failure}${source} - ${target}`, (error as Error).message)
    if (!(await isMissing(source))) throw error
    missing.push({ name, newName })
    return false
  }
}

const isMissing = (file: string) =>
  stat(file).then(
    (found) => !found.isFile(),
    (error) => ['ENOENT', 'ENOTDIR', 'ENAMETOOLONG'].includes(codeOf(error))
  )
