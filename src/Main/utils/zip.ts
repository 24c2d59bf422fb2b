import { createWriteStream } from 'node:fs'
import fs from 'node:fs/promises'
import path from 'node:path'
import { Transform } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import yauzl from 'yauzl'
import yazl from 'yazl'

/** Packing these again costs time and saves nothing. */
const PACKED = /\.(jpe?g|png|gif|webp|zip|pdf|mp3|mp4|aac|ogg|webm|woff2?)$/i

/**
 * Packs a folder's contents, without the folder itself. `onChunk` is called as the archive grows; what it throws ends
 * the packing. The caller removes a half-written file.
 */
export async function zipFolder(folder: string, target: string, onChunk: () => void = () => {}) {
  const zip = new yazl.ZipFile()
  const entries = await fs.readdir(folder, { recursive: true, withFileTypes: true })
  for (const entry of entries) {
    const file = path.join(entry.parentPath, entry.name)
    const name = path.relative(folder, file).split(path.sep).join('/')
    if (entry.isDirectory()) zip.addEmptyDirectory(name)
    else if (entry.isFile()) zip.addFile(file, name, { compress: !PACKED.test(name) })
  }
  zip.end()
  const watch = new Transform({
    transform(chunk, _encoding, done) {
      try {
        onChunk()
        done(null, chunk)
      } catch (error) {
        done(error as Error)
      }
    }
  })
  const source = zip.outputStream as NodeJS.ReadableStream
  // yazl reports an unreadable file on itself, not on its stream.
  zip.on('error', (error: Error) => watch.destroy(error))
  await pipeline(source, watch, createWriteStream(target))
}

/** Unpacks into an existing folder. An archive with an entry that would leave the folder is refused. */
export async function unzip(archive: string, folder: string) {
  const zip = await yauzl.openPromise(archive)
  try {
    for await (const entry of zip.eachEntry()) {
      const target = path.join(folder, entry.fileName)
      if (entry.fileName.endsWith('/')) {
        await fs.mkdir(target, { recursive: true })
        continue
      }
      await fs.mkdir(path.dirname(target), { recursive: true })
      await pipeline(await zip.openReadStreamPromise(entry), createWriteStream(target))
    }
  } finally {
    zip.close()
  }
}
