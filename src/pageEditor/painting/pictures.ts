import type { LeafcastPage } from '@share/book/blocks.ts'
import { isPageFile } from '@share/book/pageFile.ts'
import { pathToAddress } from '@share/misc/addresses.ts'

const EDITOR = new URL('.', location.href).href

const BOOK = new URL('../../', location.href).href

/** The address of a page's file. Written as it is, "%2e%2e" in a stranger's book would lead out of it. */
function bookFile(place: string): string {
  const address = URL.parse(pathToAddress(place), BOOK)?.href ?? ''
  return address.startsWith(BOOK) ? address : ''
}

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
  return /^https?:/.test(address) || address.startsWith(EDITOR) ? address : ''
}

/** A drawing with HTML in it, as diagram programs write them, makes a canvas unreadable unless it comes as data. */
export async function loadItemPicture(src: string): Promise<HTMLImageElement> {
  const address = itemFile(src)
  const picture = await loadPicture(address)
  if (!address.endsWith('.svg') || !address.startsWith(EDITOR)) return picture
  const drawing = await (await fetch(address)).blob()
  return loadPicture(await dataAddress(new Blob([drawing], { type: 'image/svg+xml' })))
}

function dataAddress(content: Blob): Promise<string> {
  const reader = new FileReader()
  return new Promise((resolve, reject) => {
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })
}

export const thumbAddress = ({ t }: LeafcastPage) => (isPageFile(t) ? bookFile(t) : undefined)

export type PagePicture = HTMLImageElement | HTMLCanvasElement

/** The best picture that a page has; nothing for a blank page. `longSide` is for pages that can be drawn at any size. */
export async function loadPage(page: LeafcastPage, longSide?: number): Promise<PagePicture | undefined> {
  if (isPageFile(page.n)) return drawPdf(bookFile(page.n), longSide)
  const address = isPageFile(page.l) ? bookFile(page.l) : thumbAddress(page)
  return address ? loadPicture(address) : undefined
}

let pdfReader: Promise<unknown> | undefined

/** Pages that are stored as PDFs are drawn by the book's own reader. */
async function drawPdf(file: string, longSide?: number) {
  pdfReader ??= new Promise((onload, reject) => {
    const onerror = () => reject(new Error("The book's PDF reader can't be loaded."))
    document.head.append(
      Object.assign(document.createElement('script'), { src: `${BOOK}javascript/pdf.js`, onload, onerror })
    )
  })
  await pdfReader
  window.pdfjsLib!.GlobalWorkerOptions.workerSrc = `${BOOK}javascript/pdf.worker.js`
  return window.drawPdfPage!(file, longSide)
}
