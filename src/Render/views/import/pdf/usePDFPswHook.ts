import { ref } from 'vue'
import { mountDialog } from '@render/components/frames/mountDialog.ts'
import PDFPswInput from './PDFPswInput.vue'
import type { PDFPswUpdate } from './PDFPswUpdate.ts'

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
