import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { ref } from 'vue'
import { fs } from '@render/commonUtils/hostServices.ts'
import { setStoreData } from '@render/commonUtils/storeData.ts'
import { NEEDS_PASSWORD, readPDFInfo } from '../pdf/readPDFInfo.ts'
import type { PDFPswUpdate } from '../pdf/PDFPswUpdate.ts'
import { usePDFPswHook } from '../pdf/usePDFPswHook.ts'
import { uploadPdfCanPass } from './pdfIntake.ts'
import { selectPDF } from './selectPDFs.ts'

/** The source that is one PDF: chosen, checked, counted, and unlocked where it needs a password. */
export function useSinglePDF(handOver: (pdf: PDFPswUpdate) => void) {
  const isReadingPdf = ref(false)
  const isMissing = ref(false)
  let pathInReading = ''
  const remember = (path: string) => setStoreData(SettingsStoreTypes.PDF_PATH, path)

  const { show: askPassword, close: closePrompt } = usePDFPswHook({
    onUpdate: (pdf) => {
      if (pdf.pdfLength) {
        remember(pdf.pdfPath)
        handOver(pdf)
      }
      closePrompt.value()
    }
  })

  async function fileUpload() {
    if (isReadingPdf.value) return
    const path = await selectPDF()
    if (!path) return
    isReadingPdf.value = true
    if (await uploadPdfCanPass(path)) await getPdfInfo(path)
    isReadingPdf.value = false
    remember(path)
    isMissing.value = !(await fs.pathExists(path))
  }

  async function getPdfInfo(path: string) {
    if (path === pathInReading) return
    pathInReading = path
    isReadingPdf.value = true
    const { pageLength, errCode } = await readPDFInfo(path)
    isReadingPdf.value = false
    pathInReading = ''
    if (errCode === NEEDS_PASSWORD) return askPassword(path)
    remember(path)
    handOver({ pdfLength: pageLength, pdfPath: path, password: '' })
  }

  const clearPDF = () => handOver({ pdfLength: 0, pdfPath: '', password: '' })

  return { isReadingPdf, isMissing, fileUpload, getPdfInfo, clearPDF }
}
