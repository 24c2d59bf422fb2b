import { existsSync } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import path from 'node:path'
import { fetchFileMd5, leadsOut } from '../utils/index.ts'
import { isBroughtBy } from './earlierPublication.ts'

/**
 * The files of a new book that would replace one of the user's own in the target folder. Behind a link that leads
 * elsewhere even a new file may do harm, in the menu of the desktop for one.
 */
export async function ownFilesInTheWay(bookDir: string, target: string, earlier: string[]) {
  const entries = await readdir(bookDir, { recursive: true, withFileTypes: true })
  const isOurs = isBroughtBy(earlier)
  const inTheWay: string[] = []
  const isOutside = new Map<string, boolean>()
  for (const { parentPath, name } of entries.filter((entry) => entry.isFile())) {
    const folder = path.relative(bookDir, parentPath).replaceAll(path.sep, '/')
    const file = path.posix.join(folder, name)
    if (!isOutside.has(folder)) isOutside.set(folder, await leadsOut(target, file))
    const [fresh, older] = [bookDir, target].map((root) => path.join(root, file))
    if (isOutside.get(folder) || (!isOurs(file) && existsSync(older) && !(await isSame(fresh, older))))
      inTheWay.push(file)
  }
  return inTheWay.sort()
}

async function isSame(file: string, other: string) {
  const [status, otherStatus] = await Promise.all([stat(file), stat(other)])
  if (!otherStatus.isFile() || status.size !== otherStatus.size) return false
  return (await fetchFileMd5(file)) === (await fetchFileMd5(other))
}
