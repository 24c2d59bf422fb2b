import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { MessageTypes } from '@share/communicationTypes/messageTypes.ts'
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
  <Request extends PageRequest>(channel: MessageTypes) =>
  (request: Omit<Request, 'curBookProjectPath'>) =>
    askMain<BookConfigProto>(channel, { ...request, curBookProjectPath: renderResourcePath.PROJECT_DIR })

export const insertPDF = sender<InsertRequest>(MessageTypes.MERGE_BOOK)
export const replacePDF = sender<ReplaceRequest>(MessageTypes.REPLACE_BOOK)
export const pageExchange = sender<ExchangeRequest>(MessageTypes.PAGE_EXCHANGE)
export const removePages = sender<DeleteRequest>(MessageTypes.MULTI_DELETE_PAGES)

export const hasMediaElements = (position: number) =>
  askMain<boolean>(MessageTypes.BEFORE_REPLACE_BOOK, renderResourcePath.PROJECT_DIR, position)
