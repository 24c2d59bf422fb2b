import { type LinkTarget, type PdfPlace, readTarget } from '../pdfium/linkTarget.ts'
import type { PdfFile } from '../pdfium/PdfFile.ts'
import { type Pdfium, readText, withText } from '../pdfium/pdfium.ts'

const LINK = 2

interface Pointer {
  place: PdfPlace
  /** Gives the link or outline entry its new action. */
  point: (action: number) => void
}

/** The pages of one source in the joined document: what pointed from page to page has to be pointed anew. */
export class JoinedCopy {
  private readonly pdfium: Pdfium
  /** By the page that they lead to, which takes long to open. */
  private readonly pointers = new Map<number, Pointer[]>()

  constructor(
    private readonly file: PdfFile,
    private readonly joined: number,
    private readonly firstPage: number
  ) {
    this.pdfium = file.pdfium
  }

  restore() {
    this.findLinks()
    this.copyOutline()
    for (const [page, pointers] of this.pointers) this.pointTo(page, pointers)
  }

  private findLinks() {
    const { pdfium, file } = this
    for (let page = 0; page < file.pageCount; page++) {
      // Opening a page would read all its pictures.
      const count = pdfium.EPDFPage_GetAnnotCountRaw(file.handle, page)
      for (let index = 0; index < count; index++) {
        const annotation = pdfium.EPDFPage_GetAnnotRaw(file.handle, page, index)
        if (pdfium.FPDFAnnot_GetSubtype(annotation) === LINK) {
          const link = pdfium.FPDFAnnot_GetLink(annotation)
          const destination = pdfium.FPDFLink_GetDest(file.handle, link)
          const target = readTarget(file, destination, pdfium.FPDFLink_GetAction(link))
          // Links to addresses are copied as they are.
          if (target && 'page' in target)
            this.remember(target, (action) => this.setAction(page, index, action))
        }
        pdfium.FPDFPage_CloseAnnot(annotation)
      }
    }
  }

  private setAction(page: number, index: number, action: number) {
    const { pdfium, joined, firstPage } = this
    const annotation = pdfium.EPDFPage_GetAnnotRaw(joined, firstPage + page, index)
    pdfium.EPDFAnnot_SetAction(annotation, action)
    pdfium.FPDFPage_CloseAnnot(annotation)
  }

  private copyOutline(source = 0, target = 0, seen = new Set<number>()) {
    const { pdfium, file, joined } = this
    let bookmark = pdfium.FPDFBookmark_GetFirstChild(file.handle, source)
    while (bookmark && !seen.has(bookmark)) {
      seen.add(bookmark)
      const title = readText(pdfium, (at, size) => pdfium.FPDFBookmark_GetTitle(bookmark, at, size))
      const copy = withText(pdfium, title, (at) => pdfium.EPDFBookmark_AppendChild(joined, target, at))
      const destination = pdfium.FPDFBookmark_GetDest(file.handle, bookmark)
      this.leadOn(copy, readTarget(file, destination, pdfium.FPDFBookmark_GetAction(bookmark)))
      this.copyOutline(bookmark, copy, seen)
      bookmark = pdfium.FPDFBookmark_GetNextSibling(file.handle, bookmark)
    }
  }

  private leadOn(bookmark: number, target: LinkTarget | null) {
    const { pdfium, joined } = this
    const point = (action: number) => pdfium.EPDFBookmark_SetAction(joined, bookmark, action)
    if (!target) return
    if ('url' in target) point(pdfium.EPDFAction_CreateURI(joined, target.url))
    else this.remember(target, point)
  }

  private remember(place: PdfPlace, point: Pointer['point']) {
    const known = this.pointers.get(place.page)
    if (known) known.push({ place, point })
    else this.pointers.set(place.page, [{ place, point }])
  }

  private pointTo(page: number, pointers: Pointer[]) {
    const { pdfium, joined } = this
    const handle = pdfium.FPDF_LoadPage(joined, this.firstPage + page)
    const zoom = [false, 0] as const
    for (const { place, point } of pointers) {
      const left = [place.left !== null, place.left ?? 0] as const
      const top = [place.top !== null, place.top ?? 0] as const
      point(pdfium.EPDFAction_CreateGoTo(joined, pdfium.EPDFDest_CreateXYZ(handle, ...left, ...top, ...zoom)))
    }
    pdfium.FPDF_ClosePage(handle)
  }
}
