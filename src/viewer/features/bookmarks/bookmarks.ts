import { BookmarkPanel } from './BookmarkPanel.ts'
import { BookmarkTabs } from './BookmarkTabs.ts'
import type { Feature } from '../Feature.ts'

/** Tabs of the author's at the edge of the book, and a panel where readers add bookmarks of their own. */
export const addBookmarks: Feature = (viewer) => {
  const panel = new BookmarkPanel(viewer)
  new BookmarkTabs(viewer)
  viewer.toolbar.add({
    id: 'bookmark',
    icon: 'bookmark',
    text: 'frmBookMark',
    group: 'start',
    setting: 'BookMarkButtonVisible',
    run: (button) => viewer.panels.toggle(panel, button)
  })
  document.addEventListener('keydown', (event) => {
    if (!event.altKey || !viewer.settings.flag('BookMarkButtonVisible')) return
    if (event.key === '+' || event.key === '=') panel.add()
    else if (event.key === '-') panel.removeCurrent()
    else return
    event.preventDefault()
  })
}
