import { buffer } from 'node:stream/consumers'
import { openPromise } from 'yauzl'
import { packedBytes, type PackedFile } from './files.ts'

/** The files of one of the program's own small archives. A name that leaves the archive fails the whole. */
export async function readZip(archive: string): Promise<PackedFile[]> {
  const zip = await openPromise(archive, { autoClose: false, lazyEntries: true })
  try {
    const files: PackedFile[] = []
    for await (const entry of zip.eachEntry()) {
      if (entry.fileName.endsWith('/')) continue
      const content = await buffer(await zip.openReadStreamPromise(entry))
      const isExecutable = Boolean((entry.externalFileAttributes >>> 16) & 0o100)
      files.push({ ...packedBytes(entry.fileName, content), isExecutable })
    }
    return files
  } finally {
    zip.close()
  }
}
