import type { ReaderConfig } from '@share/book/placedItems.ts'
import { loadPatiently } from '../loadScript.ts'
import type { Viewer } from '../Viewer.ts'

declare global {
  interface Window {
    readerConfig?: ReaderConfig
  }
}

let loading: Promise<ReaderConfig | undefined> | null = null

/** What the multimedia editor has saved, for whoever asks first. It can be large, so the first pages don't wait for it. */
export const editorData = (viewer: Viewer) => (loading ??= load(viewer))

async function load(viewer: Viewer) {
  await viewer.lineIsFree()
  // The page only names the scripts: a browser runs nothing in a template. It stands above this script, as what comes below
  // may not have been read yet.
  const { content } = document.querySelector<HTMLTemplateElement>('template#editor-data') ?? {}
  for (const script of content?.querySelectorAll('script') ?? [])
    await loadPatiently(script.getAttribute('src')!).catch(console.error)
  return window.readerConfig
}
