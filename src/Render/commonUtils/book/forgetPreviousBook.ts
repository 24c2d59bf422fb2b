import { ConfigPhoneNumber } from '@share/book/BookState'
import { store } from '../../store'

/**
 * Loading a book keeps the phone numbers, page backgrounds and output options that it doesn't bring itself. Call
 * this before another book takes the place of the open one, so that nothing of the old one enters it.
 */
export function forgetPreviousBook() {
  store.Main.UPDATE_PHONE_NUM(new ConfigPhoneNumber())
  store.SecondarySider.SET_PAGE_INFO_ARR({})
  store.ToolBar.HtmlOutputSetting.isGet = false
}
