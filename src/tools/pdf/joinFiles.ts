import { type LinkTarget, readTarget } from './pdfium/linkTarget.ts'
import { PdfFile } from './pdfium/PdfFile.ts'
import { compilePdfium, type Pdfium, readText, startPdfium, withText } from './pdfium/pdfium.ts'
import { saveDocument } from './pdfium/saveDocument.ts'

const LINK = 2

/** Joins PDFs into one that keeps their links and outlines. */
export async function joinFiles(sources: string[], target: string) {
  const pdfium = await startPdfium(await compilePdfium())
  const joined = pdfium.FPDF_CreateNewDocument()
  let firstPage = 0
  for (const source of sources) {
    const file = PdfFile.open(pdfium, source, '')
    const allPages = ''
    if (!pdfium.FPDF_ImportPages(joined, file.handle, allPages, firstPage)) {
      throw new Error(`The pages of ${source} can't be copied.`)
    }
    const copy = new JoinedCopy(file, joined, firstPage)
    copy.restoreLinks()
    copy.copyOutline()
    firstPage += file.pageCount
  }
  saveDocument(pdfium, joined, target)
}

/** The pages of one source in the joined document: what pointed from page to page has to be pointed anew. */
class JoinedCopy {
  private readonly pdfium: Pdfium

  constructor(
    private readonly file: PdfFile,
    private readonly joined: number,
    private readonly firstPage: number
  ) {
    this.pdfium = file.pdfium
  }

  restoreLinks() {
    const { pdfium } = this
    for (let index = 0; index < this.file.pageCount; index++) {
      const page = pdfium.FPDF_LoadPage(this.file.handle, index)
      const copy = pdfium.FPDF_LoadPage(this.joined, this.firstPage + index)
      const count = page && copy ? pdfium.FPDFPage_GetAnnotCount(page) : 0
      for (let place = 0; place < count; place++) {
        const annotation = pdfium.FPDFPage_GetAnnot(page, place)
        const link =
          pdfium.FPDFAnnot_GetSubtype(annotation) === LINK ? pdfium.FPDFAnnot_GetLink(annotation) : 0
        const target =
          link &&
          readTarget(
            this.file,
            pdfium.FPDFLink_GetDest(this.file.handle, link),
            pdfium.FPDFLink_GetAction(link)
          )
        if (target && 'page' in target) {
          const copied = pdfium.FPDFPage_GetAnnot(copy, place)
          pdfium.EPDFAnnot_SetAction(copied, this.actionTo(target))
          pdfium.FPDFPage_CloseAnnot(copied)
        }
        pdfium.FPDFPage_CloseAnnot(annotation)
      }
      if (page) pdfium.FPDF_ClosePage(page)
      if (copy) pdfium.FPDF_ClosePage(copy)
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
