import { checkforUpdates } from '@render/commands/update/checkforUpdates.ts'
import { installNow } from '@render/commands/update/installNow.ts'
import { shell } from '@render/commonUtils/hostServices.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { getVersionWebsite, type WebLinks } from '@render/commonUtils/webLinks.ts'
import { store } from '@render/store/index.ts'
import { restartGuide } from '@render/views/newbieGuide/index.ts'
import type { Menu } from './menu.ts'

const open = (link: keyof WebLinks) => () => shell.openExternal(getVersionWebsite()[link])

export const ToolBarHelp: Menu = {
  name: 'help',
  title: () => i18n.t('toolbar.help'),
  groups: [
    [
      { label: () => i18n.t('ToolBarHelp.inspect'), run: () => checkforUpdates() },
      {
        label: () => i18n.t('v2022_5_23.install'),
        shownWhen: () => store.Home.isDownloadSuccess === 'completed',
        run: installNow,
        staysOpen: true
      }
    ],
    [
      { label: () => i18n.t('ToolBarHelp.helpCenter'), run: open('helpCenter') },
      { label: () => i18n.t('ToolBarHelp.helpBook'), run: open('helpManual') },
      { label: () => i18n.t('ToolBarHelp.about'), run: open('aboutUs') }
    ],
    [{ label: () => i18n.t('v5_15_3.openAgain'), run: restartGuide }]
  ]
}
