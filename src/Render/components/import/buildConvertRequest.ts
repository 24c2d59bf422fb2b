import type { PDFConvertOpts } from '@share/book/convertOptions'
import { DefaultConfigClass, FinalConfigClass } from '@share/book/FinalConfigClass'
import type { ConvertTaskRequest } from '@share/moduleTypes/convert'
import { myBasename } from '../../commonUtils/paths'
import { store } from '../../store'

/** A re-import fills the open book, whose download link then names the new PDF. */
const bookToFill = (isReimport: boolean, pdfName = '') =>
  isReimport ? new FinalConfigClass(store, false, pdfName) : newBook()

/** A new book starts with the default viewer language, whatever the open one has. */
const newBook = () =>
  new DefaultConfigClass({ Main: store.Main, SecondarySider: { ...store.SecondarySider, useLanguage: [] } })

export function buildPDFRequest(pdfs: string[], convertOpts: PDFConvertOpts, isReimport: boolean) {
  const book = bookToFill(isReimport, myBasename(pdfs[0]))
  return asPlainData({
    type: 'single',
    convertOpts: { book, pdfs, convertOpts, isReimport, isInsert: false }
  })
}

export function buildImageRequest(images: string[], isReimport: boolean) {
  const { imageSize } = store.ToolBar
  const book = bookToFill(isReimport)
  return asPlainData({
    type: 'images',
    convertOpts: { book, images, imageSize, isReimport, isInsert: false }
  })
}

/** The request travels to the main process, and must not change with the store. */
const asPlainData = (request: ConvertTaskRequest): ConvertTaskRequest => JSON.parse(JSON.stringify(request))
