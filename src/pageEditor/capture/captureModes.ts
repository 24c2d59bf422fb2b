/** Pages for a hidden window to take pictures of: no players, no marks of links. */
import type { Extent } from '@share/drawing/fitPage.ts'
import { EXPORT_READY, type ThumbOrder } from '@share/moduleTypes/editor.ts'
import { drawWholePage } from '../painting/paintPage.ts'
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
  addPanels(1, order)[0].append(await drawWholePage(order.items, order, order, order.page))
  announce()
}

export async function drawForPdf(size: Extent) {
  while (!window.bookConfig) await new Promise((resolve) => setTimeout(resolve, 20))
  const book = window.bookConfig
  const panels = addPanels(book.leafcast_pages.length, size)
  // What fails here is told by the first page, with its reason.
  const reading = fetchDataFile().then((file) => readEditorData(file, book))
  const draw = async (index: number) => {
    const { pages, pageConfig } = await reading
    return drawWholePage(
      pages[index].items,
      { pageConfig, settings: book.bookConfig },
      size,
      book.leafcast_pages[index]
    )
  }

  // Only the page in view and the next one take memory.
  let shown: HTMLCanvasElement | undefined
  let next: { index: number; canvas: Promise<HTMLCanvasElement> } | undefined
  window.drawPanel = async (index) => {
    const canvas = await (next?.index === index ? next.canvas : draw(index))
    shown?.remove()
    if (shown) shown.width = 0
    panels[index].append((shown = canvas))
    next = index + 1 < panels.length ? { index: index + 1, canvas: draw(index + 1) } : undefined
    next?.canvas.catch(() => {})
  }
  announce()
}
