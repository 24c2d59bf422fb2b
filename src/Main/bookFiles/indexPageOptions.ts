import type { HtmlPageOptions } from '@share/moduleTypes/htmlPageOptions.ts'

/** What the start page of a book takes from the output options. */
export interface IndexPageOptions extends Partial<HtmlPageOptions> {
  /** Without its extension. */
  filename?: string
  /** Set for uploads: the link to the plain-text version is wanted. */
  insertBasicHtml?: boolean
  /** Set for uploads: the book goes to the maker's online service. */
  uploadQuillmere?: boolean
  /** The book is written by `writePublishedConfig`, and has several languages. */
  hasLanguageFiles?: boolean
  /** The PDF reader is loaded only when a page needs it. */
  checkPDFJS?: boolean
}
