import { readdir, stat } from 'node:fs/promises'
import path from 'node:path'
import { zipEntryNames } from '../utils/index.ts'
import type { MissingFile } from './copyFiles.ts'

const NAMED_AT_MOST = 3
const CONFIG = 'javascript/config.js'

/**
 * The working book lies among the system's temporary files, which some systems clear by age. What it has lost may
 * still be in an older project file or publication, so that one must stay; a new one takes what is there.
 *
 * `replaces` is the file or folder that the copy is going to, or tells whether it replaces a book that lies elsewhere.
 */
export async function refuseLoss(missing: MissingFile[], replaces: string | boolean) {
  if (!missing.length || !replaces) return
  const holds = replaces === true ? () => true : await contentsOf(replaces)
  if (!holds) return
  // Pages change their numbers: the older book may have this one anywhere.
  const lost = missing.filter(({ newName }) => /^files\/(page|thumb)\//.test(newName) || holds(newName))
  const names = [...new Set(lost.map(({ name }) => name))]
  if (!names.length) return
  const more = names.length > NAMED_AT_MOST ? ` and ${names.length - NAMED_AT_MOST} more` : ''
  throw new Error(
    `The open book has lost ${names.slice(0, NAMED_AT_MOST).join(', ')}${more}. The older copy was kept.`
  )
}

/** Tells whether the older book holds a file; nothing when there is no older book. */
async function contentsOf(place: string): Promise<((name: string) => boolean) | undefined> {
  const older = await stat(place).catch(() => undefined)
  if (!older) return undefined
  const names = await (older.isDirectory() ? bookFiles(place) : zipEntryNames(place)).catch(() => [])
  const stems = names.map(stemOf)
  const holds = (name: string) => stems.some((stem) => stem.endsWith(stemOf(name)))
  if (holds(CONFIG)) return holds
  // Nobody can look into a program.
  return older.isDirectory() ? undefined : () => true
}

async function bookFiles(folder: string) {
  await stat(path.join(folder, CONFIG))
  const namesIn = async (part: string) =>
    (await readdir(path.join(folder, part), { recursive: true })).map(
      (name) => `${part}/${name.replaceAll(path.sep, '/')}`
    )
  return [...(await namesIn('javascript')), ...(await namesIn('files'))]
}

/** A logo may have been of another kind, and names may have been lowered. */
const stemOf = (name: string) => `/${name.replace(/\.\w+$/, '').toLowerCase()}`
