import type { Feature } from '../Feature.ts'
import { loadOnDemand } from '../loadOnDemand.ts'
import { addPointerTool } from './pointerTool.ts'

/** A glass that follows the pointer over the pages. */
export const addMagnifier: Feature = (viewer) => {
  const start = async () => {
    const { Magnifier } = await loadOnDemand()
    const magnifier = new Magnifier(viewer)
    return () => magnifier.remove()
  }
  addPointerTool(
    viewer,
    { icon: 'magnifier', text: 'btnMagnifier', group: 'end', setting: 'MagnifierButtonVisible' },
    start
  )
}
