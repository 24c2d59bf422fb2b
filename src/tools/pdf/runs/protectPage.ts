import { openPdf } from '../openSource.ts'
import { saveDocument } from '../pdfium/saveDocument.ts'

const ALL_RIGHTS = 0xf3c

/** Writes a single page as it is, with a password: for pages of which Ghostscript would lose something. */
export async function protectPage(options: Map<string, string>) {
  const password = options.get('-G') ?? ''
  const { pdfium, handle } = await openPdf({ pdf: options.get('-F')!, password: '' })
  if (!pdfium.EPDF_SetEncryption(handle, password, password, ALL_RIGHTS)) {
    throw new Error("The page can't be protected.")
  }
  saveDocument(pdfium, handle, options.get('-W')!, { isProtected: true })
}
