import type { PDFConvertOpts } from '@share/book/convertOptions.ts'
import { DefaultConfigClass, FinalConfigClass } from '@share/book/FinalConfigClass.ts'
import { myBasename } from '@share/misc/pathNames.ts'
import type { ConvertTaskRequest } from '@share/moduleTypes/convert.ts'
import { store } from '@render/store/index.ts'

/** A re-import fills the open book, whose download link then names the new PDF. */
const bookToFill = (isReimport: boolean, direction: string, pdfName = '') =>
  isReimport ? new FinalConfigClass(store, false, pdfName) : newBook(direction)

/** A new book takes neither its viewer language nor its reading direction from the open one. */
function newBook(direction: string) {
  const book = new DefaultConfigClass({
    Main: store.Main,
    SecondarySider: { ...store.SecondarySider, useLanguage: [] }
  })
  // From right to left only where the dialog shows that choice.
  book.bookConfig.RightToLeft &&= direction === '1'
  return book
}

export function buildPDFRequest(pdfs: string[], convertOpts: PDFConvertOpts, isReimport: boolean) {
  const book = bookToFill(isReimport, convertOpts.r2l, myBasename(pdfs[0]))
  return asPlainData({
    type: 'single',
    convertOpts: { book, pdfs, convertOpts, isReimport, isInsert: false }
  })
}

export function buildImageRequest(images: string[], direction: string, isReimport: boolean) {
  const { imageSize } = store.ToolBar
  const book = bookToFill(isReimport, direction)
  return asPlainData({
    type: 'images',
    convertOpts: { book, images, imageSize, isReimport, isInsert: false }
  })
}

/** The request travels to the main process, and must not change with the store. */
const asPlainData = (request: ConvertTaskRequest): ConvertTaskRequest => JSON.parse(JSON.stringify(request))
