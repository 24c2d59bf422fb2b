import { element } from '../dom.ts'

/** Sends for a page's picture before anything asks for it. Enciphered pages are scripts, and come their own way. */
export function preload(file: string | undefined) {
  if (!/^https?:/.test(location.protocol) || !file || !/\.(jpe?g|png)$/i.test(file)) return
  document.head.append(element('link', { rel: 'preload', as: 'fetch', crossorigin: 'anonymous', href: file }))
}
