import { ref } from 'vue'
import { mountDialog } from '@render/components/frames/mountDialog.ts'
import { getPDFPSWProxy } from './loadReader.ts'
import PDFPswInput from './PDFPswInput.vue'

/** A protected PDF with the password that opens it. A `pdfLength` of 0 means that the user gave up. */
export interface PDFPswUpdate {
  password: string
  pdfLength: number
  pdfPath: string
}

type OnUpdate = (update: PDFPswUpdate) => void

/** Asks for passwords of PDFs. The prompt stays until `close.value()` is called or the user closes it. */
export function usePDFPswHook({ onUpdate }: { onUpdate: OnUpdate }) {
  const close = ref(() => {})
  return {
    show(pdfPath: string) {
      close.value = showPDFPswInput({ onUpdate, pdf: pdfPath }).close
    },
    close
  }
}

function showPDFPswInput({ onUpdate = () => {}, pdf = '' }: { onUpdate?: OnUpdate; pdf?: string }) {
  const close = mountDialog(PDFPswInput, { onUpdate, pdf, onClose: () => close() })
  return { close }
}

export async function detectPDFPassword(pdfPath: string, password: string) {
  const check = await getPDFPSWProxy()
  return check(pdfPath, password)
}
