import { createReadStream, createWriteStream } from 'node:fs'
import { readdir, realpath, rename, rm, stat } from 'node:fs/promises'
import path from 'node:path'
import type { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'

/** Everything else is packed already, or too large to be worth the time. */
const COMPRESSED = new Set(['.js', '.json', '.css', '.html', '.svg', '.txt', '.xml', '.lrc'])

const READ_SIZE = 1024 * 1024

/**
 * Packs a folder's content, without the folder itself. The archive grows beside its place and takes it when it is
 * complete and on disk, so an older one survives a failure, a full disk and a power cut. `onChunk` is called as it
 * grows; what it throws ends the packing.
 */
export async function zipFolder(folder: string, zipPath: string, onChunk: () => void = () => {}) {
  // A link to the archive stays a link.
  const target = await realpath(zipPath).catch(() => zipPath)
  const growing = `${target}.part`
  const zip = new ZipFile()
  const output = zip.outputStream as Readable
  zip.on('error', (error) => output.destroy(error))
  addEntries(zip, folder).catch((error) => output.destroy(error))
  const watched = async function* (chunks: AsyncIterable<Buffer>) {
    for await (const chunk of chunks) {
      onChunk()
      yield chunk
    }
  }
  try {
    await pipeline(output, watched, createWriteStream(growing, { highWaterMark: READ_SIZE, flush: true }))
    await rename(growing, target)
  } catch (error) {
    await rm(growing, { force: true })
    throw error
  }
}

async function addEntries(zip: ZipFile, folder: string) {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  for (const entry of entries) {
    const place = path.join(entry.parentPath, entry.name)
    const name = path.relative(folder, place).replaceAll(path.sep, '/')
    if (entry.isDirectory()) {
      zip.addEmptyDirectory(name)
    } else if (entry.isFile()) {
      const { size, mtime, mode } = await stat(place)
      const compress = COMPRESSED.has(path.extname(name).toLowerCase())
      zip.addReadStreamLazy(name, { size, mtime, mode, compress }, (callback) =>
        callback(null, createReadStream(place, { highWaterMark: READ_SIZE }))
      )
    }
  }
  zip.end()
}
