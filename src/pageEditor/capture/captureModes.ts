/** Pages for a hidden window to take pictures of: no players, no marks of links. */
import type { LeafcastPage } from '@share/book/blocks.ts'
import type { Extent } from '@share/drawing/fitPage.ts'
import { EXPORT_READY, type DrawnPage, type ThumbOrder } from '@share/moduleTypes/editor.ts'
import { newSheet, preparePage } from '../painting/paintPage.ts'
import { dataAddress, loadPage } from '../painting/pictures.ts'
import { fetchDataFile } from '../requests.ts'
import { readEditorData, type OpenBook } from '../work/editorData.ts'

declare global {
  interface Window {
    /** The book to be made a PDF of; the task sets it once this page has loaded. */
    bookConfig?: OpenBook
    /** Pages count from 0. */
    drawPage?: (index: number) => Promise<DrawnPage>
  }
}

/** The program begins to listen only after the page has loaded. */
const REPEAT_MS = 250
const announce = () => {
  const post = () => postMessage({ type: EXPORT_READY }, '*')
  post()
  setInterval(post, REPEAT_MS)
}

/** Puts a drawn page in the window's upper left corner. */
function show(sheet: HTMLCanvasElement) {
  sheet.className = 'item-panel'
  sheet.style.cssText = 'position:fixed;left:0;top:0'
  document.body.replaceChildren(sheet)
}

export async function drawForThumb(orderFile: string) {
  const order: ThumbOrder = await (await fetch(orderFile)).json()
  const paint = await preparePage(order.page, order.items, order)
  show(paint(newSheet(order)))
  announce()
}

export async function drawForPdf(size: Extent) {
  while (!window.bookConfig) await new Promise((resolve) => setTimeout(resolve, 20))
  const book = window.bookConfig
  // What fails here is told by the first page, with its reason.
  const reading = fetchDataFile().then((file) => readEditorData(file, book))
  // Fresh memory for every page would cost as much as drawing it.
  let sheet = newSheet(size)
  const draw = async (index: number): Promise<DrawnPage> => {
    const { pages, pageConfig } = await reading
    const paper = { pageConfig, settings: book.bookConfig }
    const load = (page: LeafcastPage) => loadPage(page, Math.max(size.width, size.height))
    const paint = await preparePage(book.leafcast_pages[index], pages[index].items, paper, load)
    paint(sheet)
    try {
      return { jpeg: await jpegOf(sheet) }
    } catch {
      // No script may read a canvas that has ever held a picture from the web.
      show(sheet)
      sheet = newSheet(size)
      return {}
    }
  }
  window.drawPage = (index) => draw(index).catch((error: Error) => ({ failure: error.message }))
  announce()
}

/** In Base64. */
async function jpegOf(sheet: HTMLCanvasElement): Promise<string> {
  const picture = await new Promise<Blob | null>((resolve) => sheet.toBlob(resolve, 'image/jpeg', 1))
  return (await dataAddress(picture!)).split(',')[1]
}
