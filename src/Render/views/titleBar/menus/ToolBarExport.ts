import { i18n } from '../../../commonUtils/lang/i18n'
import { togglePublishPanel } from '../../../commonUtils/panels'
import { store } from '../../../store'
import type { Menu } from './menu'

function publishAs(format: string) {
  store.ToolBar.SET_OUTPUT_TYPE(format)
  togglePublishPanel(true)
}

export const ToolBarExport: Menu = {
  name: 'edit',
  title: () => i18n.t('toolbar.output'),
  groups: [
    [
      {
        label: () => i18n.t('toolBarExport.output'),
        list: () => [{ label: () => i18n.t('toolBarExport.html'), run: () => publishAs('html') }]
      }
    ]
  ]
}
