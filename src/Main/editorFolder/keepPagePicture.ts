import path from 'node:path'
import { workingBook } from '../bookSkeleton/index.ts'
import { fetchFileMd5, replaceFile } from '../utils/index.ts'

/** Keeps a picture of a page until a save takes it over. Gives its path from the editor's folder. */
export async function keepPagePicture(picture: Uint8Array): Promise<string> {
  const place = `files/extfile/tem/${await fetchFileMd5()}.jpg`
  await replaceFile(path.join(workingBook().FILES_EDITOR_DIR, place), picture)
  return place
}
