/** What an address from a book or a PDF may open: web pages, mails and calls, never scripts or local files. */
export const SAFE_SCHEMES = ['http:', 'https:', 'mailto:', 'tel:']

/** A file's path as an address. Users name their files as they like, also with signs that mean something there. */
export const pathToAddress = (path: string) => encodeURI(path).replace(/[?#]/g, encodeURIComponent)
