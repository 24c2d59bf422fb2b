import type { ConvertProgressInfo } from '@share/moduleTypes/convert.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showFailure } from '@render/components/messages/showFailure.ts'
import { showMessage } from '@render/components/messages/showMessage.ts'

/** Tells the user that a conversion was cancelled, or that it failed: `failure` is the catalogue key of the text. */
export function reportEnd({ status, errCode, reason }: ConvertProgressInfo, failure: string) {
  if (status === 'cancel') showMessage({ message: i18n.t('v5_10_0.cancelSuccess') })
  else showFailure(`${i18n.t(failure)}CODE: ${errCode}`, reason)
}
