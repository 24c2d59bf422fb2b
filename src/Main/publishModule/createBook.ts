import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { buildIndex_Html, writeInConfigJs, type IndexPageOptions } from '../bookFiles/index.ts'
import { createTempBook } from '../bookSkeleton/index.ts'
import { formatProjectFile } from '../fileModule/index.ts'

interface CreateBookOptions {
  /** Rewritten in place, so that its paths point into the new book. */
  book: BookConfigProto
  formDir: string
  /** An existing folder. */
  toDir: string
  outputInfo: IndexPageOptions
  /** Called after each step of the copy; what it throws ends the copy. */
  beat?: () => void
}

/** Writes a self-contained copy of a book: the first step of every output that holds a book folder. */
export async function createBook({ book, formDir, toDir, outputInfo, beat = () => {} }: CreateBookOptions) {
  const target = await createTempBook(toDir)
  await step('Fail to copy file', () => formatProjectFile(book, formDir, target, false, beat))
  beat()
  // The page takes its background colour from config.js.
  await step('Fail to update config.js', () => writeInConfigJs(book, target.JAVASCRIPT_CONFIG_FILE))
  beat()
  const htmlPath = await step('Fail to create html', () => buildIndex_Html(toDir, outputInfo, true))
  return { htmlPath, book }
}

async function step<T>(failure: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (error) {
    throw new Error(failure + (error as Error).message, { cause: error })
  }
}
