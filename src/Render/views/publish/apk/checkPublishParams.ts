import type { PublishParams } from '@share/moduleTypes/publish.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showMessage } from '@render/components/messages/showMessage.ts'

/** Whether a batch can work with these options; if not, the user is told why. */
export function checkPublishParams(params: PublishParams) {
  if (params.type !== 'apk' || params.signOpts?.password) return true
  showMessage({ type: 'error', message: i18n.t('convert.apkTips') })
  return false
}
