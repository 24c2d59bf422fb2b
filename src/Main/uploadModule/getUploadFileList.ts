import { readdir, realpath, stat } from 'node:fs/promises'
import path from 'node:path'

const isFolder = (place: string) =>
  stat(place).then(
    (info) => info.isDirectory(),
    () => false
  )

/** Every file below a folder, the files of a subfolder in its place; none when there is no such folder. */
export async function getUploadFileList(folder: string): Promise<string[]> {
  return (await isFolder(folder)) ? screenFolder(folder, new Set()) : []
}

/** Links are followed, but into each folder once: a few dozen can make more ways than anybody could go. */
async function screenFolder(folder: string, screened: Set<string>): Promise<string[]> {
  const place = await realpath(folder)
  if (screened.has(place)) return []
  screened.add(place)
  const files: string[] = []
  for (const name of await readdir(folder)) {
    const entry = path.join(folder, name)
    if (await isFolder(entry)) files.push(...(await screenFolder(entry, screened)))
    else files.push(entry)
  }
  return files
}
