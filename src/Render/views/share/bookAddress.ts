import { clipboard, shell } from '@render/commonUtils/hostServices.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showMessage } from '@render/components/messages/showMessage.ts'

/** A book's address comes from the service: anything but a web address counts as none. */
export const webAddress = (address: string) => (/^https?:\/\//i.test(address) ? address : undefined)

export function openBookAddress(address: string) {
  if (webAddress(address)) shell.openExternal(address)
}

export function copyText(text: string) {
  clipboard.writeText(text)
  showMessage({ type: 'success', message: i18n.t('UploadEnd.copySuccess') })
}
