/** What is remembered of a publication knows whose it was. */
import { getPathFilename } from '@share/misc/pathNames.ts'
import { DEFAULET_PLUGIN_TITLE } from '@share/moduleTypes/packages.ts'
import { store } from '@render/store/index.ts'
import { getPublishFileName } from './fileNames.ts'

/** A book's project, the PDF that it was made from, and the ID that it keeps when it is saved or lies elsewhere. */
export type BookMarks = [project: string, pdf: string, id: string]

export interface OfBook {
  ofBook?: string[]
  /** The title that the program proposed then. */
  proposedTitle?: string
}

export function marksOfBook(): BookMarks {
  const { ToolBar, Main } = store
  return [ToolBar.projectPath, ToolBar.importedPDFPath, Main.projectClientBookId]
}

export const markWithBook = <Options extends object>(options: Options, ofBook: string[] = marksOfBook()) => ({
  ...options,
  ofBook,
  proposedTitle: getPublishFileName()
})

export function isOfBook({ ofBook = [] }: OfBook, [project, ...origins] = marksOfBook()): boolean {
  const [formerProject = '', ...formerOrigins] = ofBook
  if (project && project === formerProject) return true
  // A copy under another name is another book, such as the next year's report.
  const isCopy = project && formerProject && getPathFilename(project) !== getPathFilename(formerProject)
  return !isCopy && origins.some((origin, index) => origin && origin === formerOrigins[index])
}

/** A title that was only proposed follows when the project gets another name. */
export const isOwnWording = (title: unknown, { proposedTitle }: OfBook) =>
  title !== proposedTitle && title !== DEFAULET_PLUGIN_TITLE
