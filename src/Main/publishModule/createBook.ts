import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import type { Consent } from '@share/misc/consent.ts'
import { hasFurtherLanguages } from '@share/viewerLanguages/languageFiles.ts'
import { formatProjectFile, refuseLoss, type PlaceFile } from '../bookCopy/index.ts'
import { buildIndex_Html, writePublishedConfig, type IndexPageOptions } from '../bookFiles/index.ts'
import { createTempBook } from '../bookSkeleton/index.ts'
import { failingAs } from '../utils/index.ts'

interface CreateBookOptions {
  /** Rewritten in place, so that its paths point into the new book. */
  book: BookConfigProto
  formDir: string
  /** An existing folder. */
  toDir: string
  outputInfo: IndexPageOptions
  /** The file or folder that the result is going to. A book that has lost files replaces no whole one. */
  replaces: string
  consent?: Consent
  /** Called after each step of the copy; what it throws ends the copy. */
  beat?: () => void
  /** How the book's files get there, where they aren't to be copied. */
  placeFile?: PlaceFile
}

/** Writes a self-contained copy of a book: the first step of every output that holds a book folder. */
export async function createBook(options: CreateBookOptions) {
  const { book, formDir, toDir, outputInfo, replaces, consent, beat = () => {}, placeFile } = options
  const target = await createTempBook(toDir)
  await failingAs('Fail to copy file', async () =>
    refuseLoss(await formatProjectFile(book, formDir, target, false, beat, placeFile), {
      replaces,
      bookDir: formDir,
      consent
    })
  )
  beat()
  // The page takes its background colour from config.js.
  await failingAs('Fail to update config.js', () => writePublishedConfig(book, target))
  beat()
  const page = { ...outputInfo, hasLanguageFiles: hasFurtherLanguages(book) }
  const htmlPath = await failingAs('Fail to create html', () => buildIndex_Html(toDir, page, true))
  return { htmlPath, book }
}
