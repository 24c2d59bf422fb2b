/**
 * What is remembered of a publication knows whose it was, so that the book's next edition continues it: with its ID, name,
 * icon and texts, and with what readers have written into it. Which books are the same:
 *
 * 1. A project is the same wherever it came from. One of another name is another book, such as the next year's report.
 * 2. A book without a project, not yet saved or made in a batch, is the one that came from its PDF, or had its ID. So is
 *    a project that lies elsewhere now.
 * 3. A PDF stands for the first project that was published from it.
 */
import { getPathFilename } from '@share/misc/pathNames.ts'
import { DEFAULET_PLUGIN_TITLE } from '@share/moduleTypes/packages.ts'
import { store } from '@render/store/index.ts'
import { getPublishFileName } from './fileNames.ts'

/** A book's project, the PDF that it was made from, and the ID that it keeps when it is saved or lies elsewhere. */
type BookMarks = [project: string, pdf: string, id: string]

export interface Book {
  ofBook: BookMarks
  /** The title that the program proposes. */
  proposedTitle: string
}

/** A record of a publication. Older versions didn't say whose it was. */
export type OfBook = Partial<Book>

export function openBook(): Book {
  const { ToolBar, Main } = store
  return {
    ofBook: [ToolBar.projectPath, ToolBar.importedPDFPath, Main.projectClientBookId],
    proposedTitle: getPublishFileName()
  }
}

export function isOfBook({ ofBook }: OfBook, { ofBook: [project, pdf, id] } = openBook()): boolean {
  const [formerProject = '', formerPdf = '', formerId = ''] = ofBook ?? []
  if (project && project === formerProject) return true
  const isCopy = project && formerProject && getPathFilename(project) !== getPathFilename(formerProject)
  return !isCopy && Boolean((pdf && pdf === formerPdf) || (id && id === formerId))
}

/** The book's own record. */
export function ownAmong<Published extends OfBook>(records: Published[], book = openBook()) {
  const [project] = book.ofBook
  return (
    records.find(({ ofBook }) => project && project === ofBook?.[0]) ??
    records.find((record) => isOfBook(record, book))
  )
}

/** By these a book is known again after its next publication. */
export function marksToRemember({ ofBook }: Book, own: OfBook | undefined, others: OfBook[]): BookMarks {
  const [project, pdf, id] = ofBook
  const former = own?.ofBook
  if (former?.[0] && !project) return former
  const isOfOther = others.some((other) => pdf && pdf === other.ofBook?.[1])
  // An opened project doesn't know its PDF.
  return [project, isOfOther ? '' : pdf || (former?.[1] ?? ''), id]
}

/** A title that was only proposed follows when the project gets another name. */
export const isOwnWording = (title: unknown, { proposedTitle }: OfBook) =>
  title !== proposedTitle && title !== DEFAULET_PLUGIN_TITLE
