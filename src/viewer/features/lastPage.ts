import { remember, remembered } from '../book/storage.ts'
import { icon } from '../controls/icons.ts'
import { element } from '../dom.ts'
import type { Feature } from './index.ts'

/** Remembers where the reader stopped and offers to go on there. */
export const addLastPage: Feature = (viewer) => {
  const { settings, turner, texts, stage } = viewer
  const name = `lastPage-${settings.text('ClientBookId')}`
  const last = Number(remembered(name))
  let isOpening = true

  turner.turned.on(() => {
    if (isOpening) {
      isOpening = false
      if (viewer.page === 1 && last > 1 && last <= viewer.book.pages.length)
        void viewer.opened.next().then(offer)
    } else if (settings.flag('restorePageVisible')) remember(name, String(viewer.page))
  })
  settings.reads('restorePageVisible')

  function offer() {
    if (!settings.flag('restorePageVisible')) return
    const question = element(
      'div',
      { class: 'fx-offer fx-control', role: 'status' },
      element('span', {}, texts.get('restorePage')),
      element(
        'button',
        { type: 'button', class: 'fx-primary', click: () => turner.turnToPage(last) },
        `${texts.get('lblPage')} ${viewer.captionOf(last)}`
      ),
      element(
        'button',
        {
          type: 'button',
          class: 'fx-button',
          'aria-label': texts.get('btnClose'),
          click: () => question.remove()
        },
        icon('close')
      )
    )
    stage.root.append(question)
    // Whoever turns a page has decided.
    const stop = turner.turned.on(() => {
      if (!turner.isMoving) return
      question.remove()
      stop()
    })
  }
}
