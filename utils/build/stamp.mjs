/**
 * Tells whether a build is still up to date: a digest over the name, size and time of every source file. Runs on the
 * system's own Node.js too.
 */
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

const SOURCES = ['src', 'resources', 'utils/build', 'package-lock.json']

function filesBelow(place) {
  if (statSync(place).isFile()) return [place]
  const entries = readdirSync(place, { recursive: true, withFileTypes: true })
  return entries
    .filter((entry) => entry.isFile())
    .map((entry) => path.join(entry.parentPath ?? entry.path, entry.name))
}

/** Every start of the program waits for it, so it reads the folders in one go. */
export function sourceStamp(root) {
  const lines = SOURCES.flatMap((source) => filesBelow(path.join(root, source))).map((file) => {
    const { size, mtimeMs } = statSync(file)
    return `${path.relative(root, file)} ${size} ${mtimeMs}`
  })
  return createHash('sha256').update(lines.sort().join('\n')).digest('hex')
}

const stampFile = (outDir) => path.join(outDir, '.stamp')

export const isCurrent = (root, outDir) =>
  existsSync(stampFile(outDir)) && readFileSync(stampFile(outDir), 'utf8') === sourceStamp(root)
export const writeStamp = (outDir, stamp) => writeFile(stampFile(outDir), stamp)
export const removeStamp = (outDir) => rm(stampFile(outDir), { force: true })
