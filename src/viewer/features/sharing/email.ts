import { openAddress } from '@viewer/book/addresses.ts'
import { bookLink, coverLink } from './bookLink.ts'
import type { Feature } from '../Feature.ts'

/** Opens a mail in the reader's own program, worded by the book's author. */
export const addEmail: Feature = (viewer) => {
  const { settings } = viewer
  viewer.toolbar.add({
    id: 'email',
    icon: 'mail',
    text: 'shareItem_email',
    group: 'end',
    setting: 'EmailButtonVisible',
    run: () => {
      const subject = settings.text('btnShareWithEmailSubject', '{title}')
      const body = settings.text('btnShareWithEmailBody', '{link}')
      const macros = {
        title: viewer.book.title,
        link: bookLink(settings.flag('addCurrentPage') ? viewer.page : undefined),
        thumb: coverLink(viewer)
      }
      openAddress(mailAddress(subject, body, macros), 'Self')
    }
  })
  settings.reads('btnShareWithEmailSubject', 'btnShareWithEmailBody')
}

interface Macros {
  title: string
  link: string
  thumb: string
}

/** The author's words with their macros filled in. */
export function mailAddress(subject: string, body: string, macros: Macros): string {
  const fill = (text: string) =>
    text.replace(/\{(title|link|thumb)\}/g, (_, name: keyof Macros) => macros[name])
  return `mailto:?subject=${encodeURIComponent(fill(subject))}&body=${encodeURIComponent(fill(body))}`
}
