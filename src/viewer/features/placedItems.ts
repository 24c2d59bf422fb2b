import type { Viewer } from '../Viewer.ts'
import { editorData } from './editorData.ts'
import type { Feature } from './Feature.ts'
import { loadOnDemand } from './loadOnDemand.ts'
import type { PlacedItems } from './onDemand/placedItems/PlacedItems.ts'

let items: Promise<PlacedItems | null> = Promise.resolve(null)

/** What the author has placed on a page, as far as it can be printed. */
export const printedItems = async (page: number) => (await items)?.printed(page) ?? null

/** Pictures, texts, videos and sounds that the author has placed on the pages. */
export const addPlacedItems: Feature = (viewer) => {
  items = placeItems(viewer).catch((error) => {
    console.error(error)
    return null
  })
}

async function placeItems(viewer: Viewer) {
  // Players must not start behind the loading screen.
  const [data] = await Promise.all([editorData(viewer), viewer.opened.next()])
  if (!Array.isArray(data?.pages)) return null
  const { PlacedItems } = await loadOnDemand()
  return new PlacedItems(viewer, data)
}
