import { loadOnce } from '../loadScript.ts'
import type { LaterParts } from './later/index.ts'

declare global {
  interface Window {
    laterParts?: LaterParts
  }
}

/** The larger parts of features come after the first pages, with the script that fills these. */
export async function later(): Promise<LaterParts> {
  await loadOnce('javascript/pageItems.min.js')
  return window.laterParts!
}
