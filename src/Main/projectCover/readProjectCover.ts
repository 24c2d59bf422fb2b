import { stat } from 'node:fs/promises'
import { buffer } from 'node:stream/consumers'
import type { ProjectCover } from '@share/moduleTypes/projectCover.ts'
import { openPromise } from 'yauzl'

/** The first page's thumbnail. A real one is far smaller than the limit. */
const COVER = 'files/shot.png'
const MAX_COVER_SIZE = 2 * 1024 * 1024

/** Takes the cover out of a project file without unpacking the rest. */
export async function readProjectCover(projectPath: string): Promise<ProjectCover> {
  const { mtimeMs } = await stat(projectPath)
  return { cover: await readCover(projectPath), savedAt: mtimeMs }
}

async function readCover(projectPath: string) {
  const zip = await openPromise(projectPath, { autoClose: false, lazyEntries: true })
  try {
    for await (const entry of zip.eachEntry()) {
      if (entry.fileName !== COVER) continue
      if (entry.uncompressedSize > MAX_COVER_SIZE) return ''
      const picture = await buffer(await zip.openReadStreamPromise(entry))
      // The picture may be a JPEG under this name; browsers go by the content.
      return `data:image/png;base64,${picture.toString('base64')}`
    }
    return ''
  } finally {
    zip.close()
  }
}
