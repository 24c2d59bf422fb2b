import { createWriteStream } from 'node:fs'
import { readdir } from 'node:fs/promises'
import path from 'node:path'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'

/** Packs a folder's files with their modes, under their paths from `top`. */
export async function packFolder(folder: string, archive: string, top = folder) {
  const zip = new ZipFile()
  for (const file of await readdir(folder, { recursive: true, withFileTypes: true })) {
    if (!file.isFile()) continue
    const place = path.join(file.parentPath, file.name)
    zip.addFile(place, path.relative(top, place).replaceAll(path.sep, '/'))
  }
  zip.end()
  await pipeline(zip.outputStream, createWriteStream(archive))
}
