import { i18n } from '@render/commonUtils/lang/i18n.ts'
import {
  logout,
  openAccountPage,
  toggleBatchUploadPanel,
  toggleUploadPanel,
  useLoginHook
} from '@render/views/account/index.ts'
import type { Menu, MenuEntry } from './menu.ts'

const { loginStatus, toLogin } = useLoginHook()

const accountPage = (label: string, page: Parameters<typeof openAccountPage>[0]): MenuEntry => ({
  label: () => i18n.t(label),
  run: () => (loginStatus.value ? openAccountPage(page) : toLogin())
})

export const ToolBarOnline: Menu = {
  name: 'online',
  title: () => i18n.t('toolbar.online'),
  groups: [
    [
      { label: () => i18n.t('toolBarOnline.login'), run: toLogin, shownWhen: () => !loginStatus.value },
      { label: () => i18n.t('toolBarOnline.cancel'), run: logout, shownWhen: () => loginStatus.value }
    ],
    [
      { label: () => i18n.t('ToolBarUserInfo.Upload'), run: toggleUploadPanel },
      { label: () => i18n.t('batchUploadHtml.batchUpload'), run: toggleBatchUploadPanel }
    ],
    [
      accountPage('ToolBarUserInfo.ManageOnlineBooks', 'books'),
      accountPage('ToolBarUserInfo.ManageOnlineBookshelf', 'bookcaseFiles'),
      accountPage('ToolBarUserInfo.ManageOnlineAccounts', 'account')
    ]
  ]
}
