import type { BookConfigProto } from '../book/BookConfigProto.ts'
import type { Consent } from '../misc/consent.ts'
import type { GrantReply } from '../online/serviceReplies.ts'
import type { HtmlPageOptions } from './htmlPageOptions.ts'

export interface UploadPreparation {
  book: BookConfigProto
  uploadHtmlOpts: HtmlPageOptions
  /** The folder with the book's files. */
  srcDir: string
  consent?: Consent
}

export interface ReplaceData {
  isReplace: boolean
  /** 0 for a new book. */
  replaceBookId: number
  pageLength: number
}

export interface UploadStart extends ReplaceData {
  uploadDir: string
  uploadHtmlOpts: HtmlPageOptions
}

export interface UploadStartResult {
  uploadData: CreateBookReturnType
  uploadDir: string
  /** Whole paths. */
  uploadList: string[]
}

export interface UploadEnd {
  title: string
  description: string
  keywords: string
  pages: number
  bookId: number
  editType: 'create' | 'edit'
}

/** What the service grants for storing the files of one book. */
export class CreateBookReturnType {
  policy: string
  bookId: number
  bookUrl: string
  signature: string
  /** The storage's address without its scheme. */
  uploadUrl: string
  /** The start of every stored file's key. */
  uploadPrefix: string
  date: string
  acl: string
  credential: string
  algorithm: string
  successActionRedirect: string
  successActionStatus: string
  contentType: string
  cacheControl: string

  /** Fails for a reply without the form's fields. */
  constructor({ bookInfo, s3 }: GrantReply) {
    const inputs = s3.upload_inputs
    this.policy = inputs.policy || ''
    this.bookId = Number(bookInfo?.bookId) || 0
    this.bookUrl = bookInfo?.bookUrl || ''
    this.signature = inputs['X-amz-signature'] || ''
    this.uploadUrl = s3.upload_url || ''
    this.uploadPrefix = s3.upload_prefix || ''
    this.date = inputs['X-amz-date'] || ''
    this.acl = inputs.acl || ''
    this.credential = inputs['X-amz-credential'] || ''
    this.algorithm = inputs['X-amz-algorithm'] || ''
    this.successActionRedirect = inputs.success_action_redirect || ''
    this.successActionStatus = inputs.success_action_status || ''
    this.contentType = inputs['Content-Type'] || ''
    this.cacheControl = inputs['Cache-Control'] || ''
  }
}
