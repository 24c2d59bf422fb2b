/** Pages for a hidden window to take pictures of: no players, no marks of links. */
import type { Extent } from '@share/drawing/fitPage.ts'
import { EXPORT_READY, type ThumbOrder } from '@share/moduleTypes/editor.ts'
import { newSheet, preparePage } from '../painting/paintPage.ts'
import { fetchDataFile } from '../requests.ts'
import { readEditorData, type OpenBook } from '../work/editorData.ts'

declare global {
  interface Window {
    /** The book to be made a PDF of; the task sets it once this page has loaded. */
    bookConfig?: OpenBook
    /** Resolves when the panel of a page, counted from 0, holds its picture. */
    drawPanel?: (index: number) => Promise<void>
  }
}

/** The program begins to listen only after the page has loaded. */
const REPEAT_MS = 250
const announce = () => {
  const post = () => postMessage({ type: EXPORT_READY }, '*')
  post()
  setInterval(post, REPEAT_MS)
}

/** They scroll in a box of their own: captures of a scrolled document come out white. */
function addPanels(count: number, { width, height }: Extent): HTMLElement[] {
  const box = document.createElement('div')
  box.style.cssText = 'position:fixed;inset:0;overflow:hidden;background:#fff'
  document.body.append(box)
  return Array.from({ length: count }, () => {
    const panel = box.appendChild(document.createElement('div'))
    panel.className = 'item-panel'
    panel.style.cssText = `display:grid;width:${width}px;height:${height}px`
    return panel
  })
}

export async function drawForThumb(orderFile: string) {
  const order: ThumbOrder = await (await fetch(orderFile)).json()
  const paint = await preparePage(order.page, order.items, order)
  addPanels(1, order)[0].append(paint(newSheet(order)))
  announce()
}

export async function drawForPdf(size: Extent) {
  while (!window.bookConfig) await new Promise((resolve) => setTimeout(resolve, 20))
  const book = window.bookConfig
  const panels = addPanels(book.leafcast_pages.length, size)
  // What fails here is told by the first page, with its reason.
  const reading = fetchDataFile().then((file) => readEditorData(file, book))
  const prepare = async (index: number) => {
    const { pages, pageConfig } = await reading
    return preparePage(book.leafcast_pages[index], pages[index].items, {
      pageConfig,
      settings: book.bookConfig
    })
  }

  // One canvas goes from panel to panel, and the next page's pictures come while this one is captured.
  const sheet = newSheet(size)
  let next: { index: number; painter: ReturnType<typeof prepare> } | undefined
  window.drawPanel = async (index) => {
    const paint = await (next?.index === index ? next.painter : prepare(index))
    panels[index].append(paint(sheet))
    next = index + 1 < panels.length ? { index: index + 1, painter: prepare(index + 1) } : undefined
    next?.painter.catch(() => {})
  }
  announce()
}
