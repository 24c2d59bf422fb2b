import { mkdir, readdir, rename } from 'node:fs/promises'
import path from 'node:path'
import { copyAsNew, fetchFileMd5, limit } from '../utils/index.ts'
import type { ConvertBase } from './convertBase.ts'
import { ERROR_CONVERT_MSG, ERROR_CONVERT_STATUS } from './convertErrors.ts'
import type { Beat, ConvertedPages } from './engines/converterRun.ts'

const PAGES_AT_ONCE = 8

/** Handles every page, some at the same time, and gives the results in the order of the list. */
export function mapPages<Source, Page>(
  sources: Source[],
  task: ConvertBase,
  beat: Beat,
  handle: (source: Source, index: number) => Promise<Page>,
  atOnce = PAGES_AT_ONCE
): Promise<Page[]> {
  const inTurn = limit(atOnce)
  let done = 0
  return Promise.all(
    sources.map((source, index) =>
      inTurn(async () => {
        task.checkCancelled()
        const page = await handle(source, index)
        beat((++done * 100) / sources.length)
        return page
      })
    )
  )
}

/** Moves a file into a folder, where it is named after its content, and gives the new name. */
export async function moveByContent(file: string, folder: string, suffix: string): Promise<string> {
  const name = `${await fetchFileMd5(file)}.${suffix}`
  await moveFile(file, path.join(folder, name))
  return name
}

/** Scratch folders lie on one drive, so this costs nothing; where the system refuses, the file is copied. */
export const moveFile = (from: string, to: string) => rename(from, to).catch(() => copyAsNew(from, to))

/** Moves all that a folder without subfolders holds. */
export async function moveFiles(from: string, to: string) {
  const [names] = await Promise.all([readdir(from), mkdir(to, { recursive: true })])
  await Promise.all(names.map((name) => moveFile(path.join(from, name), path.join(to, name))))
}

/** Has `collect` put the pages into the temporary book. No pages at all count as a failure to do so. */
export async function collectPages(task: ConvertBase, collect: () => Promise<ConvertedPages>) {
  try {
    const converted = await collect()
    if (!converted.pages.length) throw new Error('The converter made no pages.')
    return converted
  } catch (error) {
    return task.handleError(ERROR_CONVERT_STATUS.拷贝输出文件失败, ERROR_CONVERT_MSG.拷贝输出文件失败, error)
  }
}
