import { type LinkTarget, readTarget } from '../pdfium/linkTarget.ts'
import type { PdfFile } from '../pdfium/PdfFile.ts'
import { type Pdfium, readText, withText } from '../pdfium/pdfium.ts'

const LINK = 2

/** The pages of one source in the joined document: what pointed from page to page has to be pointed anew. */
export class JoinedCopy {
  private readonly pdfium: Pdfium

  constructor(
    private readonly file: PdfFile,
    private readonly joined: number,
    private readonly firstPage: number
  ) {
    this.pdfium = file.pdfium
  }

  restoreLinks() {
    const { pdfium, file, joined } = this
    for (let page = 0; page < file.pageCount; page++) {
      // Opening a page would read all its pictures.
      const count = pdfium.EPDFPage_GetAnnotCountRaw(file.handle, page)
      for (let place = 0; place < count; place++) {
        const annotation = pdfium.EPDFPage_GetAnnotRaw(file.handle, page, place)
        const isLink = pdfium.FPDFAnnot_GetSubtype(annotation) === LINK
        const target = isLink ? this.linkTarget(pdfium.FPDFAnnot_GetLink(annotation)) : null
        if (target && 'page' in target) {
          const copy = pdfium.EPDFPage_GetAnnotRaw(joined, this.firstPage + page, place)
          pdfium.EPDFAnnot_SetAction(copy, this.actionTo(target))
          pdfium.FPDFPage_CloseAnnot(copy)
        }
        pdfium.FPDFPage_CloseAnnot(annotation)
      }
    }
  }

  copyOutline(source = 0, target = 0, seen = new Set<number>()) {
    const { pdfium, joined } = this
    let bookmark = pdfium.FPDFBookmark_GetFirstChild(this.file.handle, source)
    while (bookmark && !seen.has(bookmark)) {
      seen.add(bookmark)
      const title = readText(pdfium, (at, size) => pdfium.FPDFBookmark_GetTitle(bookmark, at, size))
      const copy = withText(pdfium, title, (at) => pdfium.EPDFBookmark_AppendChild(joined, target, at))
      const destination = pdfium.FPDFBookmark_GetDest(this.file.handle, bookmark)
      const leadsTo = readTarget(this.file, destination, pdfium.FPDFBookmark_GetAction(bookmark))
      if (leadsTo) pdfium.EPDFBookmark_SetAction(joined, copy, this.actionTo(leadsTo))
      this.copyOutline(bookmark, copy, seen)
      bookmark = pdfium.FPDFBookmark_GetNextSibling(this.file.handle, bookmark)
    }
  }

  private linkTarget(link: number) {
    const { pdfium, file } = this
    return readTarget(file, pdfium.FPDFLink_GetDest(file.handle, link), pdfium.FPDFLink_GetAction(link))
  }

  private actionTo(target: LinkTarget): number {
    const { pdfium, joined } = this
    if ('url' in target) return pdfium.EPDFAction_CreateURI(joined, target.url)
    const page = pdfium.FPDF_LoadPage(joined, this.firstPage + target.page)
    const { left, top } = target
    const destination = pdfium.EPDFDest_CreateXYZ(
      page,
      left !== null,
      left ?? 0,
      top !== null,
      top ?? 0,
      false,
      0
    )
    pdfium.FPDF_ClosePage(page)
    return pdfium.EPDFAction_CreateGoTo(joined, destination)
  }
}
