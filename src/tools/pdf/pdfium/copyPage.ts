import type { PdfFile } from './PdfFile.ts'
import { withMemory } from './pdfium.ts'

/** Makes a page the first of another document. False for one that is damaged beyond reading. */
export const copyPage = ({ pdfium, handle }: PdfFile, page: number, target: number) =>
  withMemory(pdfium, 4, (at) => {
    pdfium.pdfium.setValue(at, page, 'i32')
    return pdfium.FPDF_ImportPagesByIndex(target, handle, at, 1, 0)
  })
