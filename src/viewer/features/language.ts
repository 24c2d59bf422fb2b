import { icon } from '../controls/icons.ts'
import { Popup } from '../controls/Popup.ts'
import { element } from '../dom.ts'
import type { Feature } from './index.ts'

/** Books in several languages let the reader choose. */
export const addLanguage: Feature = (viewer) => {
  const { toolbar, texts } = viewer
  if (texts.languages.length < 2) return
  toolbar.add({
    id: 'language',
    icon: 'language',
    text: 'btnLanguage',
    group: 'end',
    run: () =>
      new Popup(texts, texts.get('frmLanguageTitle')).open(
        element(
          'div',
          { class: 'fx-rows' },
          ...texts.languages.map(({ language }) =>
            element(
              'button',
              {
                type: 'button',
                class: 'fx-row',
                'aria-pressed': String(language === texts.language),
                click: () => open(language, viewer.page)
              },
              element('span', {}, language),
              language === texts.language ? icon('check') : null
            )
          )
        )
      )
  })
}

/** Opens the book anew, so that every part of it speaks the language. */
function open(language: string, page: number) {
  const address = new URL(location.href)
  address.searchParams.set('lang', language)
  address.searchParams.delete('pageIndex')
  address.hash = `p=${page}`
  location.assign(address)
}
