import { shell } from '../../../commonUtils/hostServices.ts'
import { i18n } from '../../../commonUtils/lang/i18n.ts'
import { getVersionWebsite, type WebLinks } from '../../../commonUtils/webLinks.ts'
import { hasGuide, restartGuide } from '../../newbieGuide/guide.ts'
import type { Menu } from './menu.ts'

const open = (link: keyof WebLinks) => () => shell.openExternal(getVersionWebsite()[link])

export const ToolBarHelp: Menu = {
  name: 'help',
  title: () => i18n.t('toolbar.help'),
  groups: [
    [
      { label: () => i18n.t('ToolBarHelp.helpCenter'), run: open('helpCenter') },
      { label: () => i18n.t('ToolBarHelp.helpBook'), run: open('helpManual') },
      { label: () => i18n.t('ToolBarHelp.about'), run: open('aboutUs') }
    ],
    ...(hasGuide ? [[{ label: () => i18n.t('v5_15_3.openAgain'), run: restartGuide }]] : [])
  ]
}
