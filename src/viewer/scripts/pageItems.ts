/** pageItems.min.js: what lies on the pages besides their picture. Loaded once the first pages stand. */
import type { BookEditor } from '@share/book/editorData.ts'
import { annotationLinks, linksOfEditedPage, type PageLink } from '@share/book/pageLinks.ts'
import type { PagePlacer } from '@share/book/placeOnPage.ts'
import { safeAddress } from '../book/addresses.ts'
import { element } from '../dom.ts'
import { onDemandParts } from '../features/onDemand/index.ts'
import { layInOrder } from '../pages/layInOrder.ts'

declare global {
  interface Window {
    pageEditor?: Partial<BookEditor>
    pageItems?: { fillPage: typeof fillPage }
  }
}

interface ItemActions {
  goToPage(page: number): void
  hasPage(page: number): boolean
  placer: PagePlacer
  target: 'Blank' | 'Self'
  /** Tells what a link does when the reader points at it. */
  hint: (link: { page?: number; address?: string }) => string
}

function linksOf(page: number, placer: PagePlacer): PageLink[] {
  const { readerConfig, pageEditor } = window
  if (readerConfig && Array.isArray(readerConfig.pages))
    return linksOfEditedPage(readerConfig.pages[page - 1], placer, readerConfig.pageConfig)
  return annotationLinks(pageEditor?.pageAnnos?.[page - 1], placer)
}

function fillPage(page: number, layer: HTMLElement, actions: ItemActions) {
  for (const [order, { location, address, page: target }] of linksOf(page, actions.placer).entries()) {
    const safe = address ? safeAddress(address) : null
    if (!location || (!safe && !(target && actions.hasPage(target)))) continue
    const { x, y, width, height } = location
    const link = element('a', {
      class: 'fx-link',
      href: safe ?? `#p=${target}`,
      target: safe && actions.target === 'Blank' ? '_blank' : '_self',
      rel: 'noopener',
      draggable: 'false',
      'aria-label': actions.hint({ page: target, address: safe ?? undefined }),
      style: `left:${x * 100}%;top:${y * 100}%;width:${width * 100}%;height:${height * 100}%`
    })
    link.dataset.tip = link.getAttribute('aria-label')!
    if (!safe) {
      link.onclick = (event) => {
        event.preventDefault()
        actions.goToPage(target!)
      }
    }
    layInOrder(layer, link, order)
  }
}

window.pageItems = { fillPage }
window.onDemandParts = onDemandParts
