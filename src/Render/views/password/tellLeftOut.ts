import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showMessage } from '@render/components/messages/showMessage.ts'
import { filterPassword, type NewReader } from './readers.ts'

const MOST_NAMES = 10

/** Says that a password can't hold what was typed. */
export const tellLeftOut = () => showMessage({ message: i18n.t('leftPassword.leftOut'), type: 'warning' })

/** Names the readers whose passwords lose characters, or who are left without one. True when there are any. */
export function tellOfReaders(readers: NewReader[]): boolean {
  const changed = readers.filter(({ password }) => filterPassword(password) !== password)
  if (!changed.length) return false
  const names = changed.slice(0, MOST_NAMES).map(({ userName }) => userName.trim())
  if (changed.length > MOST_NAMES) names.push('…')
  const message = `${i18n.t('leftPassword.leftOut')}\n${names.join(', ')}`
  showMessage({ message, type: 'warning', duration: 10_000, showClose: true })
  return true
}
