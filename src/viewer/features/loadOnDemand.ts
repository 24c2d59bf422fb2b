import { loadOnce, loadPatiently } from '../loadScript.ts'
import type { OnDemandParts } from './onDemand/index.ts'

declare global {
  interface Window {
    onDemandParts?: OnDemandParts
  }
}

/** Unlike a book's data, this script is never missing for good. */
const loadAfterAll = (address: string): Promise<void> =>
  loadPatiently(address).catch(() => loadAfterAll(address))

/** The larger parts of features come after the first pages, with the script that fills these. */
export async function loadOnDemand(): Promise<OnDemandParts> {
  await loadOnce('javascript/pageItems.min.js', loadAfterAll)
  return window.onDemandParts!
}
