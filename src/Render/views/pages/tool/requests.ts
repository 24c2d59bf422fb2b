import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import type {
  DeleteRequest,
  ExchangeRequest,
  InsertRequest,
  PageRequest,
  ReplaceRequest
} from '@share/moduleTypes/pageOperations.ts'
import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { askMain } from '@render/commonUtils/askMain.ts'

/** Has the working book's files changed, and resolves with the book as it is then. */
const sender =
  <Request extends PageRequest>(change: (request: Request) => Promise<BookConfigProto>) =>
  (request: Omit<Request, 'curBookProjectPath'>) =>
    change({ ...request, curBookProjectPath: renderResourcePath.PROJECT_DIR } as Request)

export const insertPDF = sender((request: InsertRequest) => askMain('MERGE_BOOK', request))
export const replacePDF = sender((request: ReplaceRequest) => askMain('REPLACE_BOOK', request))
export const pageExchange = sender((request: ExchangeRequest) => askMain('PAGE_EXCHANGE', request))
export const removePages = sender((request: DeleteRequest) => askMain('MULTI_DELETE_PAGES', request))

export const hasMediaElements = (position: number) =>
  askMain('BEFORE_REPLACE_BOOK', renderResourcePath.PROJECT_DIR, position)
