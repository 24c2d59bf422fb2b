import { homePageOf } from '@share/book/homePage.ts'
import type { Book } from './Book.ts'

/** The page that the address names, as #p=5; 0 for none. */
export const pageInHash = () => Number(/[#&]p=(\d+)/.exec(location.hash)?.[1] ?? 0)

/** The same, or as ?pageIndex=5, which doesn't follow the reader as the other does. */
export const pageInAddress = () =>
  pageInHash() || Math.max(0, Math.floor(Number(new URLSearchParams(location.search).get('pageIndex'))) || 0)

/** 0 for a home outside the book. A page that the book no longer has gives way to its first. */
export function homePage({ settings, pages }: Pick<Book, 'settings' | 'pages'>): number {
  const page = homePageOf(settings.text('HomeURL', '%1%'))
  return page > pages.length ? 1 : page
}
