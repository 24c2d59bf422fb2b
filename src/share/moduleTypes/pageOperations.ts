import type { BookConfigProto } from '../book/BookConfigProto.ts'

/** Every page in these requests is a position, counted from 0. */
export interface PageRequest {
  /** The book as it is to be afterwards. */
  config: BookConfigProto
  curBookProjectPath: string
}

interface NewPagesRequest extends PageRequest {
  /** The folder of the converted book that brings the pages. */
  insertBookProjectPath: string
  /** The page count before the operation. */
  curBookLength: number
}

export interface InsertRequest extends NewPagesRequest {
  insertIndex: number
  insertLength: number
  /** For the number of each converted page, the number that its position file takes. */
  positionFilesMap: Record<string, number>
}

export interface ReplaceRequest extends NewPagesRequest {
  replaceCurPageIndex: number
  /** Its one key is the number of the converted page that is taken. */
  positionFilesMap: Record<string, number>
  keepMediaEditor: boolean
}

export interface ExchangeRequest extends PageRequest {
  fromIndex: number
  toIndex: number
}

export interface DeleteRequest extends PageRequest {
  /** Positions in the book before the deletion. */
  pageIndex: number[]
}
