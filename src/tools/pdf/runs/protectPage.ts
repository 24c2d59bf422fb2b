import { copyAsPicture } from '../jobs/copyAsPicture.ts'
import { layersOf } from '../layers.ts'
import { WrittenPdf } from '../objects/WrittenPdf.ts'
import { openPdf } from '../openSource.ts'
import { WHOLE_PAGE } from '../pageLayout.ts'
import type { PdfFile } from '../pdfium/PdfFile.ts'
import { saveDocument } from '../pdfium/saveDocument.ts'

const ALL_RIGHTS = 0xf3c

/**
 * Writes a single page as it is, with a password: for pages of which Ghostscript would lose something. It would also
 * leave out hidden layers, which nobody is to take out of a book, so a page with such layers becomes a picture.
 */
export async function protectPage(options: Map<string, string>) {
  const password = options.get('-G') ?? ''
  const source = options.get('-F')!
  const file = await openPdf({ pdf: source, password: '' })
  const isHiding = WrittenPdf.with(source, (pdf) => layersOf(pdf).hidden.length > 0)
  const page = isHiding ? pictureOf(file) : file.handle
  if (!file.pdfium.EPDF_SetEncryption(page, password, password, ALL_RIGHTS)) {
    throw new Error("The page can't be protected.")
  }
  saveDocument(file.pdfium, page, options.get('-W')!, { isProtected: true })
}

function pictureOf(file: PdfFile) {
  const picture = file.pdfium.FPDF_CreateNewDocument()
  file.withPage(0, (page) => page && copyAsPicture(page, WHOLE_PAGE, picture))
  return picture
}
