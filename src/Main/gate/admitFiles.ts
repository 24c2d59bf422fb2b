import { existsSync } from 'node:fs'
import { readdir, readFile, rm } from 'node:fs/promises'
import path from 'node:path'
import { ProjectDirectory } from '../bookSkeleton/index.ts'
import { logger } from '../logger/index.ts'
import { limit, replaceFile } from '../utils/index.ts'
import { isMedia } from './fileKinds.ts'
import { pureData } from './pureData.ts'
import { pagePositions, pageTexts } from './searchData.ts'

const FILES_AT_ONCE = 8

/** Gives what a data file may say; absent for files that come in as they are. */
type Rewrite = (script: string, file: string) => string | Promise<string>

const dataOf =
  (variable: string): Rewrite =>
  (script) =>
    pureData(script, variable)

/** What a book from elsewhere may bring to which place; the viewer's own files are the program's. */
const KNOWN_FILES: [place: RegExp, rewrite?: Rewrite][] = [
  // Read as data and written anew with every book.
  [/^javascript\/config\.js$/],
  [/^files\/enable_\w+\.json$/],
  [/^javascript\/editor\.js$/, dataOf('pageEditor')],
  [/^files\/editor\/files\/config\.js$/, dataOf('readerConfig')],
  [/^files\/editor\/files\/textSvgConfig\.js$/, dataOf('textSvgConfig')],
  [/^files\/search\/book_config\.js$/, pageTexts],
  [/^files\/search\/text_position\[\d+\]\.js$/, pagePositions],
  // Pages in high-definition text.
  [/^files\/page\/[^/]+\.zip$/],
  // Attachments may be of any kind.
  [/^files\/extfile\/[^/]+$/],
  [/^style\/.*\.css$/]
]

/**
 * The one gate for the files of books from elsewhere: `folder` is laid out like a book, and keeps known places, known
 * kinds of files, and data. With `part` only that folder in it is looked at.
 */
export async function admitFiles(folder: string, part = '') {
  const entries = await readdir(path.join(folder, part), { recursive: true, withFileTypes: true })
  const inTurn = limit(FILES_AT_ONCE)
  const files = entries.filter((entry) => !entry.isDirectory())
  await Promise.all(
    files.map((entry) =>
      inTurn(async () => {
        const file = path.join(entry.parentPath, entry.name)
        const name = path.relative(folder, file).replaceAll(path.sep, '/')
        if (entry.isFile() && (await isAdmitted(file, name))) return
        logger.warn(`${name} is left out of the book.`)
        await rm(file, { force: true })
      })
    )
  )
  const { FILES_EDITOR_CONFIG_FILE } = new ProjectDirectory(folder)
  // Without the data nothing names what lies beside it.
  if (!existsSync(FILES_EDITOR_CONFIG_FILE))
    await rm(path.dirname(FILES_EDITOR_CONFIG_FILE), { recursive: true, force: true })
}

async function isAdmitted(file: string, name: string) {
  const known = KNOWN_FILES.find(([place]) => place.test(name))
  if (!known) return /^(files|style)\//.test(name) && isMedia(name)
  const [, rewrite] = known
  if (!rewrite) return true
  const script = await readFile(file, 'utf8')
  try {
    const pure = await rewrite(script, file)
    if (pure !== script) await replaceFile(file, pure)
    return true
  } catch (error) {
    logger.warn(`${name} is no data:`, (error as Error).message)
    return false
  }
}
