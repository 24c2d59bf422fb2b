import { showMessage } from '@render/components/messages/showMessage.ts'
import { changeLang } from './changeLang.ts'

/** Changes the language at the user's wish, and says so when it can't be read. */
export const chooseLang = (code: string) =>
  changeLang(code).catch((error: Error) => showMessage({ message: error.message, type: 'error' }))
