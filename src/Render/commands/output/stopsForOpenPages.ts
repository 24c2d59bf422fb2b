import { firstProtectedPage } from '@share/book/PasswordClass.ts'
import { askYesOrNo } from '@render/components/questions/askYesOrNo.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { store } from '@render/store/index.ts'
import { hasSecret } from '../book/buildPswConfig.ts'

/**
 * A re-import, a template or a deletion can leave the protection's first page behind the book's end. Asks before such
 * a book goes out; true means that the output must wait.
 */
export async function stopsForOpenPages() {
  const { needPassword, passwordInfo } = store.SecondarySider
  if (!needPassword || !hasSecret() || passwordInfo.isProtectAll) return false
  if (firstProtectedPage(passwordInfo) <= store.Main.leafcast_pages.length) return false

  return (await askYesOrNo(i18n.t('leftPassword.protectsNothing'))) !== 'confirm'
}
