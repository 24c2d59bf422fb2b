import { readdir, realpath, stat } from 'node:fs/promises'
import path from 'node:path'

const isFolder = (place: string) =>
  stat(place).then(
    (info) => info.isDirectory(),
    () => false
  )

/** Every file below a folder, the files of a subfolder in its place; none when there is no such folder. */
export async function getUploadFileList(folder: string): Promise<string[]> {
  return (await isFolder(folder)) ? screenFolder(folder, []) : []
}

/** Links are followed, but not back into a folder that holds them. */
async function screenFolder(folder: string, parents: string[]): Promise<string[]> {
  const place = await realpath(folder)
  if (parents.includes(place)) return []
  const files: string[] = []
  for (const name of await readdir(folder)) {
    const entry = path.join(folder, name)
    if (await isFolder(entry)) files.push(...(await screenFolder(entry, [...parents, place])))
    else files.push(entry)
  }
  return files
}
