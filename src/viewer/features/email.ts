import { openAddress } from '../book/addresses.ts'
import type { Viewer } from '../Viewer.ts'
import { bookLink, coverLink } from './bookLink.ts'
import type { Feature } from './index.ts'

/** Opens a mail in the reader's own program, worded by the book's author. */
export const addEmail: Feature = (viewer) => {
  viewer.toolbar.add({
    id: 'email',
    icon: 'mail',
    text: 'shareItem_email',
    group: 'end',
    setting: 'EmailButtonVisible',
    run: () => openAddress(mailAddress(viewer), 'Self')
  })
  viewer.settings.reads('btnShareWithEmailSubject', 'btnShareWithEmailBody')
}

function mailAddress(viewer: Viewer): string {
  const { settings, book, page } = viewer
  const values: Record<string, string> = {
    title: book.title,
    link: bookLink(settings.flag('addCurrentPage') ? page : undefined),
    thumb: coverLink(viewer)
  }
  const fill = (text: string) => text.replace(/\{(title|link|thumb)\}/g, (_, name: string) => values[name])
  const subject = fill(settings.text('btnShareWithEmailSubject', '{title}'))
  const body = fill(settings.text('btnShareWithEmailBody', '{link}'))
  return `mailto:?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`
}
