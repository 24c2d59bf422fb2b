import { mkdir, open, statfs, writeFile, type FileHandle } from 'node:fs/promises'
import path from 'node:path'
import { text } from 'node:stream/consumers'
import { crc32 } from 'node:zlib'
import type { Entry, ZipFile } from 'yauzl'

const READ_SIZE = 1024 * 1024

/** Reading, checking and writing overlap. */
const FILES_AT_ONCE = 4

const STORED = 0

type Rewrite = (content: string) => string | Promise<string>

/**
 * Unpacks an archive over a folder. An entry that leaves the folder, is damaged or has no room fails the whole. The
 * text files named in `rewrites` reach the disk only as their rewrite leaves them.
 */
export async function unzip(zipPath: string, folder: string, rewrites: Record<string, Rewrite> = {}) {
  const rewriteAt = new Map(
    Object.entries(rewrites).map(([name, rewrite]) => [path.join(folder, name), rewrite])
  )
  const zip = await openZip(zipPath)
  const archive = await open(zipPath)
  try {
    // Reading the list refuses names like "../x", before anything is written.
    const entries: Entry[] = []
    for await (const entry of zip.eachEntry()) entries.push(entry)
    await refuseOverlaps(zip, entries)
    await refuseTooLarge(entries, folder)

    const places = entries.map(({ fileName }) => path.join(folder, fileName))
    const folders = places.map((place, index) => (isFolder(entries[index]) ? place : path.dirname(place)))
    for (const place of new Set(folders)) await mkdir(place, { recursive: true })

    const files = entries.map((entry, index) => ({ entry, place: places[index] }))
    const waiting = files.filter(({ entry }) => !isFolder(entry)).values()
    // All have ended when this one ends, so that its caller can remove the folder.
    const failures: unknown[] = []
    const worker = async () => {
      for (const { entry, place } of waiting) {
        if (failures.length) return
        await extract(readChecked(zip, archive, entry), place, rewriteAt.get(place)).catch((error) =>
          failures.push(error)
        )
      }
    }
    await Promise.all(Array.from({ length: FILES_AT_ONCE }, worker))
    if (failures.length) throw failures[0]
  } finally {
    zip.close()
    await archive.close()
  }
}

/** What an archive says of its files. */
export async function zipFileList(zipPath: string) {
  const zip = await openZip(zipPath)
  try {
    const files: { name: string; size: number; checksum: number }[] = []
    for await (const { fileName: name, uncompressedSize: size, crc32: checksum } of zip.eachEntry())
      files.push({ name, size, checksum })
    return files
  } finally {
    zip.close()
  }
}

async function openZip(zipPath: string) {
  const { default: yauzl } = await import('yauzl')
  return yauzl.openPromise(zipPath, { autoClose: false, lazyEntries: true })
}

/** Entries that share their bytes make gigabytes of a small file. */
async function refuseOverlaps(zip: ZipFile, entries: Entry[]) {
  const inOrder = entries.toSorted((a, b) => a.relativeOffsetOfLocalHeader - b.relativeOffsetOfLocalHeader)
  const headers = await Promise.all(
    inOrder.map((entry) => zip.readLocalFileHeaderPromise(entry, { minimal: true }))
  )
  let end = 0
  for (const [index, entry] of inOrder.entries()) {
    if (entry.relativeOffsetOfLocalHeader < end) throw new Error(`${entry.fileName} overlaps another entry.`)
    end = headers[index].fileDataStart + entry.compressedSize
  }
}

/** No entry gets past the size that it declares. */
async function refuseTooLarge(entries: Entry[], folder: string) {
  await mkdir(folder, { recursive: true })
  const { bavail, bsize, blocks } = await statfs(folder)
  const needed = entries.reduce((sum, entry) => sum + entry.uncompressedSize, 0)
  // Some network drives tell no sizes.
  if (blocks && needed > bavail * bsize) {
    throw new Error(`Unpacking needs ${Math.ceil(needed / 1e6)} MB, more than is free in ${folder}.`)
  }
}

const isFolder = (entry: Entry) => entry.fileName.endsWith('/')

async function extract(content: AsyncIterable<Buffer>, place: string, rewrite?: Rewrite) {
  if (rewrite) return writeFile(place, await rewrite(await text(content)))
  const file = await open(place, 'w')
  try {
    for await (const piece of content) await file.appendFile(piece)
  } finally {
    await file.close()
  }
}

async function* readChecked(zip: ZipFile, archive: FileHandle, entry: Entry): AsyncIterable<Buffer> {
  const content =
    entry.compressionMethod === STORED
      ? readStored(zip, archive, entry)
      : await zip.openReadStreamPromise(entry)
  let checksum = 0
  for await (const piece of content) {
    checksum = crc32(piece, checksum)
    yield piece
  }
  if (checksum !== entry.crc32) throw new Error(`${entry.fileName} is damaged.`)
}

/** Page images are stored as they are; large pieces keep the disk busy. */
async function* readStored(zip: ZipFile, archive: FileHandle, entry: Entry) {
  const { fileDataStart } = await zip.readLocalFileHeaderPromise(entry, { minimal: true })
  const buffer = Buffer.allocUnsafe(Math.min(READ_SIZE, entry.uncompressedSize))
  for (let done = 0; done < entry.uncompressedSize;) {
    const wanted = Math.min(buffer.length, entry.uncompressedSize - done)
    const { bytesRead } = await archive.read(buffer, 0, wanted, fileDataStart + done)
    if (!bytesRead) throw new Error(`${entry.fileName} is cut short.`)
    yield buffer.subarray(0, bytesRead)
    done += bytesRead
  }
}
