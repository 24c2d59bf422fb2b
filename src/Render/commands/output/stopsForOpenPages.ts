import { firstProtectedPage } from '@share/book/PasswordClass.ts'
import { askYesOrNo } from '@render/components/questions/askYesOrNo.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { store } from '@render/store/index.ts'
import { hasSecret } from '../book/buildPswConfig.ts'

/** Asks before a book goes out whose protection leaves every page open; true means that the output must wait. */
export async function stopsForOpenPages() {
  const gap = store.SecondarySider.needPassword && gapInProtection()
  return gap ? (await askYesOrNo(i18n.t(gap))) !== 'confirm' : false
}

function gapInProtection() {
  if (!hasSecret()) return 'leftPassword.hasNoPassword'
  // A re-import, a template or a deletion can leave the protection's first page behind the book's end.
  const { passwordInfo } = store.SecondarySider
  const startsTooLate = firstProtectedPage(passwordInfo) > store.Main.leafcast_pages.length
  return !passwordInfo.isProtectAll && startsTooLate ? 'leftPassword.protectsNothing' : ''
}
