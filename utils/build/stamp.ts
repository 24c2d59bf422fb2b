/** Tells whether a build is still up to date: a digest over the name, size and time of every source file. */
import { createHash } from 'node:crypto'
import { readdir, readFile, stat, writeFile } from 'node:fs/promises'
import path from 'node:path'

const SOURCES = ['src', 'resources', 'utils/build', 'package-lock.json']

async function* filesBelow(place: string): AsyncGenerator<string> {
  if ((await stat(place)).isFile()) {
    yield place
    return
  }
  const entries = await readdir(place, { recursive: true, withFileTypes: true })
  for (const entry of entries) if (entry.isFile()) yield path.join(entry.parentPath, entry.name)
}

export async function sourceStamp(root: string): Promise<string> {
  const lines: string[] = []
  for (const source of SOURCES) {
    for await (const file of filesBelow(path.join(root, source))) {
      const { size, mtimeMs } = await stat(file)
      lines.push(`${path.relative(root, file)} ${size} ${mtimeMs}`)
    }
  }
  return createHash('sha256').update(lines.sort().join('\n')).digest('hex')
}

const stampFile = (outDir: string) => path.join(outDir, '.stamp')

export const readStamp = (outDir: string) => readFile(stampFile(outDir), 'utf8').catch(() => '')
export const writeStamp = (outDir: string, stamp: string) => writeFile(stampFile(outDir), stamp)
