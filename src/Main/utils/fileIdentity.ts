import { createHash, randomBytes } from 'node:crypto'
import { createReadStream, existsSync } from 'node:fs'
import { readFile, stat } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'
import { getPathSuffix } from '@share/misc/pathNames'
import { fileTypeFromFile } from 'file-type'

const LARGE_FILE = 16 * 1024 * 1024

/** The MD5 digest that names a file after its content; without a file a name that no other call gives. */
export async function fetchFileMd5(filePath?: string): Promise<string> {
  if (!filePath || !existsSync(filePath)) return randomBytes(2).toString('hex') + Date.now().toString(32)
  const hash = createHash('md5')
  // A stream costs more than it saves for the page images, of which a book has many.
  const { size } = await stat(filePath)
  if (size < LARGE_FILE) return hash.update(await readFile(filePath)).digest('hex')
  await pipeline(createReadStream(filePath, { highWaterMark: 1024 * 1024 }), hash)
  return hash.digest('hex')
}

/** A file's real kind ("png", "mp3", "pdf"), told from its content; the name only decides where that says nothing. */
export async function checkFile(filePath: string): Promise<string> {
  if (!filePath) return ''
  if (/\.svg$/i.test(filePath)) return 'svg'
  const found = await fileTypeFromFile(filePath).catch(() => undefined)
  if (!found) return getPathSuffix(filePath)
  // Illustrator's files are PDFs.
  return found.ext === 'ai' ? 'pdf' : found.ext.toLowerCase()
}
