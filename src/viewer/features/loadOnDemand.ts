import { loadOnce, loadPatiently } from '../loadScript.ts'
import type { OnDemandParts } from './onDemand/index.ts'

declare global {
  interface Window {
    onDemandParts?: OnDemandParts
  }
}

/** The larger parts of features come after the first pages, with the script that fills these. */
export async function loadOnDemand(): Promise<OnDemandParts> {
  await loadOnce('javascript/pageItems.min.js', loadPatiently)
  return window.onDemandParts!
}
