import type { LeafcastPage } from '@share/book/blocks.ts'
import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { Settings } from './Settings.ts'
import { Texts } from './Texts.ts'

/** What config.js says of the book, ready to use. */
export interface Book {
  data: Omit<Partial<BookConfigProto>, 'bookConfig'>
  settings: Settings
  texts: Texts
  pages: LeafcastPage[]
  title: string
  /** Proportions of the pages. */
  pageWidth: number
  pageHeight: number
}

export function readBook(query: URLSearchParams): Book {
  const { bookConfig, ...data } = window.htmlConfig!
  const values =
    typeof bookConfig === 'string' ? window.deString!.decodeConfig(bookConfig) : (bookConfig ?? {})
  const settings = new Settings({ ...values, ...data.loadingConfig, bmtConfig: data.bmtConfig })
  const pages = data.leafcast_pages ?? []
  const [first] = pages
  return {
    data,
    settings,
    texts: new Texts(data.language ?? [], query.get('lang')),
    pages,
    title: document.title,
    pageWidth: Math.max(0, settings.number('largePageWidth', 0)) || first?.w || 210,
    pageHeight: Math.max(0, settings.number('largePageHeight', 0)) || first?.h || 297
  }
}
