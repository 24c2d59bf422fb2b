/** BookPreview.js: opens the book. The page has loaded config.js, LoadingJS.js and deString.js before it. */
import { readBook, type Book } from '../book/Book.ts'
import { Lock } from '../book/Lock.ts'
import { placeRefusal } from '../book/placeRefusal.ts'
import { previewedPage } from '../book/previewedPage.ts'
import { watchForMiniMode } from '../controls/miniMode.ts'
import { followPanelColours } from '../controls/panelColours.ts'
import { element, pointsByHand } from '../dom.ts'
import featuresCss from '../style/features.css'
import css from '../style/viewer.css'
import { Viewer } from '../Viewer.ts'

/** The address may name a page: ?pageIndex=5 or #p=5. The program's preview goes on where it was. */
const firstPage = (query: URLSearchParams, book: Book) => {
  const asked = Number(query.get('pageIndex')) || Number(/[#&]p=(\d+)/.exec(location.hash)?.[1])
  return Math.min(asked || previewedPage(book.settings) || 1, book.pages.length)
}

/** The smaller side of a phone's screen, in CSS pixels. */
const PHONE_WIDTH = 600

const isPhone = (query: URLSearchParams) =>
  query.get('phone') === 'true' || (pointsByHand() && Math.min(screen.width, screen.height) < PHONE_WIDTH)

async function open(): Promise<Viewer | undefined> {
  const query = new URLSearchParams(location.search)
  const book = readBook(query)
  const refusal = placeRefusal(book.settings, book.texts)
  if (refusal && !(await isLivePreview())) {
    window.loadingScreen?.show(element('p', { role: 'alert' }, refusal))
    return
  }
  document.head.prepend(element('style', {}, css, featuresCss))
  followPanelColours(book.settings)
  document.documentElement.lang ||= 'en'
  // Books may bring an icon of their own.
  if (!document.querySelector('link[rel~=icon]')) {
    document.head.append(element('link', { rel: 'icon', href: 'style/mb_icon/book.svg' }))
  }
  const lock = new Lock(book)
  while (lock.isClosed(1)) await lock.ask()
  const viewer = new Viewer(book, lock, isPhone(query), firstPage(query, book))
  watchForMiniMode(viewer, query)
  return viewer
}

/** Only the program's own preview loads listenerChange.js, further down in the page. */
async function isLivePreview(): Promise<boolean> {
  if (document.readyState === 'loading') {
    await new Promise((resolve) => document.addEventListener('DOMContentLoaded', resolve))
  }
  return Boolean(window.isLivePreview)
}

/** The book's own texts may be what is missing. */
const CANT_OPEN = 'Configuration file is missing, unable to open the book.'

window.opening = open()
window.opening.then(
  async (viewer) => {
    if (!viewer) return
    window.viewer = viewer
    await viewer.firstPages()
    // Read by whoever measures how soon a book can be read.
    performance.mark('first pages')
    await window.loadingScreen?.finish()
    viewer.opened.emit()
  },
  (error) => {
    console.error(error)
    window.loadingScreen?.show(element('p', { role: 'alert' }, CANT_OPEN))
  }
)
