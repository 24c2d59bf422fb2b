import type { PublishFormat } from '@share/moduleTypes/publish.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showFailure } from '@render/components/messages/showFailure.ts'

const FAILURE_TEXTS: Record<PublishFormat, string> = {
  html: 'v5_10_0.HTMLOutputFailed',
  exe: 'v5_10_0.EXEOutputFailed',
  app: 'v5_10_0.APPOutputFailed',
  apk: 'v5_10_0.APKOutputFailed',
  pdf: 'v5_10_0.PDFOutputFailed',
  plugin: 'v5_10_0.WordPressOutputFailed'
}

export const showPublishFailure = (type: PublishFormat, reason?: string, errCode = '') =>
  showFailure(i18n.t(FAILURE_TEXTS[type]) + (errCode && `CODE: ${errCode}.`), reason, true)
