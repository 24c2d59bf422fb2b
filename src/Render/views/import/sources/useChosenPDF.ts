import { reactive } from 'vue'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showMessage } from '@render/components/messages/showMessage.ts'
import type { PDFPswUpdate } from '../pdf/PDFPswUpdate.ts'
import { PDF_MAX_PAGE } from './pdfIntake.ts'

/** The one PDF of a dialog. */
export function useChosenPDF() {
  const chosenPdf = reactive({ pdfPath: '', password: '', isTooLong: false, pageNumber: 0 })

  /** A protected PDF is counted only now. One that is too long leaves the former in place. */
  function takePDF({ password, pdfLength, pdfPath }: PDFPswUpdate): boolean {
    chosenPdf.isTooLong = password !== '' && pdfLength > PDF_MAX_PAGE
    if (pdfLength > PDF_MAX_PAGE) {
      showMessage({ message: i18n.t('message.pdfLengthError', { length: PDF_MAX_PAGE }), type: 'error' })
      return false
    }
    Object.assign(chosenPdf, { pdfPath, password, pageNumber: pdfLength })
    return true
  }

  return { chosenPdf, takePDF }
}
