import { readFile } from 'node:fs/promises'
import path from 'node:path'
import type { ProjectDirectory } from '../bookSkeleton/index.ts'
import type { PlaceFile } from '../utils/index.ts'

/**
 * The films and pictures of a deleted page stay in the working book, but must reach no reader. The editor's own page is
 * laid there anew whenever it is needed.
 */
export async function withoutUnused(source: ProjectDirectory, placeFile: PlaceFile): Promise<PlaceFile> {
  const data = await readFile(source.FILES_EDITOR_CONFIG_FILE, 'utf8').catch(() => undefined)
  return async (from, to) => {
    const isUnused =
      from === source.FILES_EDITOR_INDEX_HTML_FILE ||
      (path.dirname(from) === source.FILES_EDITOR_EXTFILE_DIR &&
        data?.includes(path.basename(from)) === false)
    if (!isUnused) await placeFile(from, to)
  }
}
