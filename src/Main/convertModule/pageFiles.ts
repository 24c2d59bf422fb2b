import { copyFile, rename } from 'node:fs/promises'
import path from 'node:path'
import { fetchFileMd5, limit } from '../utils'
import type { ConvertBase } from './convertBase'
import type { Beat } from './engines/converterRun'

const PAGES_AT_ONCE = 8

/** Handles every page, some at the same time, and gives the results in the order of the list. */
export function mapPages<Page>(
  names: string[],
  task: ConvertBase,
  beat: Beat,
  handle: (name: string, index: number) => Promise<Page>
): Promise<Page[]> {
  const inTurn = limit(PAGES_AT_ONCE)
  let done = 0
  return Promise.all(
    names.map((name, index) =>
      inTurn(async () => {
        task.checkCancelled()
        const page = await handle(name, index)
        beat((++done * 100) / names.length)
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
export const moveFile = (from: string, to: string) => rename(from, to).catch(() => copyFile(from, to))
