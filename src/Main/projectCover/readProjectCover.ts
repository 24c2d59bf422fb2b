import { stat } from 'node:fs/promises'
import type { ProjectCover } from '@share/moduleTypes/projectCover.ts'
import { readFromZip } from '../utils/index.ts'

/** The first page's thumbnail. A real one is far smaller than the limit. */
const COVER = 'files/shot.png'
const MAX_COVER_SIZE = 2 * 1024 * 1024

/** Takes the cover out of a project file without unpacking the rest. */
export async function readProjectCover(projectPath: string): Promise<ProjectCover> {
  const { mtimeMs } = await stat(projectPath)
  return { cover: await readCover(projectPath), savedAt: mtimeMs }
}

async function readCover(projectPath: string) {
  const picture = await readFromZip(projectPath, COVER, MAX_COVER_SIZE)
  // The picture may be a JPEG under this name; browsers go by the content.
  return picture ? `data:image/png;base64,${picture.toString('base64')}` : ''
}
