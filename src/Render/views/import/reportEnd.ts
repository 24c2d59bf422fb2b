import type { ConvertProgressInfo } from '@share/moduleTypes/convert.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showMessage } from '@render/components/messages/showMessage.ts'
import { showNotify } from '@render/components/messages/showNotify.ts'

/** Reasons that the user can do something about, and what to say then. */
const REMEDIES = { cpdfLoadFailed: 'v4_7_9.pdfLengthErr', ENOSPC: 'v4_7_9.spaceErr' }

/** Tells the user that a conversion was cancelled, or that it failed: `failure` is the catalogue key of the text. */
export function reportEnd({ status, errCode, errMsg }: ConvertProgressInfo, failure: string) {
  if (status === 'cancel') return showMessage({ message: i18n.t('v5_10_0.cancelSuccess') })
  showMessage({ message: `${i18n.t(failure)}CODE: ${errCode}`, type: 'error' })
  const remedy = Object.entries(REMEDIES).find(([reason]) => errMsg.includes(reason))
  if (remedy) showNotify({ message: i18n.t(remedy[1]) })
}
