import { chooseLang } from '@render/commands/lang/chooseLang.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { sortLangList } from '@render/commonUtils/lang/langList.ts'
import { store } from '@render/store/index.ts'
import type { Menu, MenuEntry } from './menu.ts'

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
