import { chooseLang } from '../../../commonUtils/lang/chooseLang'
import { i18n } from '../../../commonUtils/lang/i18n'
import { sortLangList } from '../../../commonUtils/lang/langList'
import { store } from '../../../store'
import type { Menu, MenuEntry } from './menu'

export const listLanguages = (): MenuEntry[] =>
  sortLangList().map(({ lang, label }) => ({
    label: () => label,
    run: () => chooseLang(lang),
    isChecked: () => store.Main.lang === lang,
    staysOpen: true
  }))

export const ToolBarOption: Menu = {
  name: 'option',
  title: () => i18n.t('toolbar.options'),
  groups: [
    [
      { label: () => i18n.t('ToolBarHelp.language'), list: listLanguages },
      { label: () => i18n.t('toolBarOption.options'), run: () => store.Home.SHOW_SYS_SETTING(true) }
    ]
  ]
}
