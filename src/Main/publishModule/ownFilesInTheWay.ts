import { existsSync } from 'node:fs'
import { readdir, realpath, stat } from 'node:fs/promises'
import path from 'node:path'
import { fetchFileMd5, leadsOut, nearestExisting } from '../utils/index.ts'
import { isBroughtBy } from './earlierPublication.ts'

/**
 * The files of the user's own that a new book would replace in the target folder. Those behind a link that leads
 * elsewhere have their real names. There even a new file may do harm, in the menu of the desktop for one.
 */
export async function ownFilesInTheWay(bookDir: string, target: string, earlier: string[]) {
  const entries = await readdir(bookDir, { recursive: true, withFileTypes: true })
  const isOurs = isBroughtBy(earlier)
  const [inside, outside]: [string[], string[]] = [[], []]
  const placesOutside = new Map<string, string | undefined>()
  for (const { parentPath, name } of entries.filter((entry) => entry.isFile())) {
    const folder = path.relative(bookDir, parentPath)
    if (!placesOutside.has(folder)) placesOutside.set(folder, await placeOutside(target, folder))
    const place = placesOutside.get(folder)
    const file = path.join(folder, name)
    if (place) outside.push(path.join(place, name))
    else if (!isOurs(file.replaceAll(path.sep, '/')) && (await isReplaced(target, bookDir, file)))
      inside.push(file)
  }
  return [...outside.sort(), ...inside.sort()]
}

/** Where a folder of the book would really lie, when that isn't in the target. */
async function placeOutside(target: string, folder: string) {
  if (!(await leadsOut(target, path.join(folder, 'file')))) return undefined
  const place = path.join(target, folder)
  const existing = nearestExisting(place)
  return path.join(await realpath(existing), path.relative(existing, place))
}

/** The same content again is no loss. */
async function isReplaced(target: string, bookDir: string, file: string) {
  const [older, fresh] = [target, bookDir].map((folder) => path.join(folder, file))
  if (!existsSync(older)) return false
  const [olderStatus, freshStatus] = await Promise.all([stat(older), stat(fresh)])
  if (!olderStatus.isFile() || olderStatus.size !== freshStatus.size) return true
  return (await fetchFileMd5(older)) !== (await fetchFileMd5(fresh))
}
