import type { LeafcastPage } from '@share/book/blocks.ts'

/** The book's folder, seen from the editor's. */
const BOOK = '../../'

const isFile = (place?: string): place is string => Boolean(place) && place !== 'none'

export async function loadPicture(address: string): Promise<HTMLImageElement> {
  const picture = new Image()
  await new Promise((resolve, reject) => {
    picture.onload = resolve
    picture.onerror = () => reject(new Error(`The picture ${address} can't be loaded.`))
    picture.src = address
  })
  return picture
}

/** The address of an item's file. A stranger's project may name any file of this machine: those count as missing. */
export function itemFile(src: string): string {
  const address = URL.parse(src, location.href)?.href ?? ''
  return /^https?:/.test(address) || address.startsWith(new URL('.', location.href).href) ? address : ''
}

export const thumbAddress = ({ t }: LeafcastPage) => (isFile(t) ? BOOK + t : undefined)

/** The best picture that a page has; nothing for a blank page. */
export async function loadPage(page: LeafcastPage): Promise<HTMLImageElement | undefined> {
  if (isFile(page.n)) return drawPdf(BOOK + page.n)
  const address = isFile(page.l) ? BOOK + page.l : thumbAddress(page)
  return address ? loadPicture(address) : undefined
}

let pdfReader: Promise<unknown> | undefined

/** Pages that are stored as PDFs are drawn by the book's own reader. */
async function drawPdf(file: string) {
  pdfReader ??= new Promise((onload, reject) => {
    const onerror = () => reject(new Error("The book's PDF reader can't be loaded."))
    document.head.append(
      Object.assign(document.createElement('script'), { src: `${BOOK}javascript/pdf.js`, onload, onerror })
    )
  })
  await pdfReader
  window.pdfjsLib!.GlobalWorkerOptions.workerSrc = `${BOOK}javascript/pdf.worker.js`
  const address = URL.createObjectURL(await window.drawPdfPage!(file))
  return loadPicture(address).finally(() => URL.revokeObjectURL(address))
}
