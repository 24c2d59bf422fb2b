import { wholePage } from '../dom.ts'

/** Only the program's own preview loads listenerChange.js, further down in the page. */
export async function isLivePreview(): Promise<boolean> {
  await wholePage()
  return Boolean(window.isLivePreview)
}
