import type { ReaderConfig } from '@share/book/placedItems.ts'
import type { Feature } from './index.ts'
import { loadOnDemand } from './loadOnDemand.ts'
import type { PlacedItems } from './onDemand/placedItems/PlacedItems.ts'

declare global {
  interface Window {
    readerConfig?: ReaderConfig
  }
}

let items: PlacedItems | null = null

/** What the author has placed on a page, as far as it can be printed. */
export const printedItems = async (page: number) => (await items?.printed(page)) ?? null

/** Pictures, texts, videos and sounds that the author has placed on the pages. */
export const addPlacedItems: Feature = (viewer) => {
  // The editor's data stands further down in the page than the viewer.
  void viewer.opened.next().then(async () => {
    if (!Array.isArray(window.readerConfig?.pages)) return
    const { PlacedItems } = await loadOnDemand()
    items = new PlacedItems(viewer, window.readerConfig)
  })
}
