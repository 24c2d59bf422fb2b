/** What the user sets for the start page of a book, whether it is published as HTML or uploaded. */
export class HtmlPageOptions {
  htmlTitle = ''
  htmlKeywords = ''
  htmlDesc = ''
  /** The user's own markup, usually script elements, written into the page. */
  htmlJs = ''
  /** An icon file for the page. */
  htmlIcon = ''
  /** Search engines may index the book. */
  isAllowSearch = true
  /** A plain-text version of the pages is made. Takes effect only together with `isAllowSearch`. */
  isCreateHtmlText = false
  disableCaching = false
  /** Only kept with the options; nothing acts on it. */
  isRecreateImg = false
}
