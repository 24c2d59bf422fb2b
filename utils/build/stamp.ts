/** Tells whether a build is still up to date: a digest over the name, size and time of every source file. */
import { createHash } from 'node:crypto'
import { readdirSync, statSync } from 'node:fs'
import { readFile, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

const SOURCES = ['src', 'resources', 'utils/build', 'package-lock.json']

function filesBelow(place: string): string[] {
  if (statSync(place).isFile()) return [place]
  const entries = readdirSync(place, { recursive: true, withFileTypes: true })
  return entries.filter((entry) => entry.isFile()).map((entry) => path.join(entry.parentPath, entry.name))
}

/** Every start of the program waits for it, so it reads the folders in one go. */
export function sourceStamp(root: string): string {
  const lines = SOURCES.flatMap((source) => filesBelow(path.join(root, source))).map((file) => {
    const { size, mtimeMs } = statSync(file)
    return `${path.relative(root, file)} ${size} ${mtimeMs}`
  })
  return createHash('sha256').update(lines.sort().join('\n')).digest('hex')
}

const stampFile = (outDir: string) => path.join(outDir, '.stamp')

export const readStamp = (outDir: string) => readFile(stampFile(outDir), 'utf8').catch(() => '')
export const writeStamp = (outDir: string, stamp: string) => writeFile(stampFile(outDir), stamp)
export const removeStamp = (outDir: string) => rm(stampFile(outDir), { force: true })
