import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { togglePublishPanel } from '@render/commands/panels.ts'
import { store } from '@render/store/index.ts'
import type { Menu } from './menu.ts'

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
        list: () => [
          { label: () => i18n.t('toolBarExport.html'), run: () => publishAs('html') },
          { label: () => i18n.t('toolBarExport.exe'), run: () => publishAs('exe') },
          { label: () => i18n.t('toolBarExport.app'), run: () => publishAs('app') },
          {
            label: () => i18n.t('toolBarExport.apk'),
            run: () => publishAs('apk'),
            shownWhen: () => APP_IS_WINDOWS
          },
          { label: () => i18n.t('toolBarExport.plugin'), run: () => publishAs('plugin') }
        ]
      },
      { label: () => i18n.t('toolBarExport.batch'), run: () => store.ToolBar.TOGGLE_BATCH_CONVERT(true) }
    ]
  ]
}
