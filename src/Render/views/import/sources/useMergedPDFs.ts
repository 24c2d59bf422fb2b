import { computed, ref, watch } from 'vue'
import { store } from '@render/store/index.ts'
import { moveItem } from '@render/components/lists/moveItem.ts'
import type { PDFItem } from './PDFItem.ts'

/** The source that is several PDFs, joined in the order of the list. The store holds those that can be joined. */
export function useMergedPDFs() {
  const mergePDFList = ref<PDFItem[]>([])
  const legalPDFs = computed(() => mergePDFList.value.filter(({ pdfStatus }) => pdfStatus === 'legal'))
  const total = (field: 'pdfLength' | 'pdfNumberSize') =>
    legalPDFs.value.reduce((sum, pdf) => sum + pdf[field], 0)
  const allPDFsPage = computed(() => total('pdfLength'))
  const allPDFsSize = computed(() => total('pdfNumberSize'))

  /** Nothing while some are still being read: a book made then would lack them. */
  const readyPDFs = computed(() => {
    const isRead = ({ pdfStatus }: PDFItem) => pdfStatus === 'legal' || pdfStatus === 'illegal'
    return mergePDFList.value.every(isRead) ? legalPDFs.value : undefined
  })
  watch(readyPDFs, (pdfs) => {
    if (!pdfs) return
    const { ToolBar } = store
    ToolBar.MERGE_PDFARR(pdfs)
    ToolBar.MERGE_PDF_SIZE(allPDFsSize.value)
    if (ToolBar.selectRadio === 'merge') ToolBar.SAVE_UPLOAD_PDF_INFO({ pageNumber: allPDFsPage.value })
  })

  function pushPDFItems(pdfs: PDFItem[]) {
    mergePDFList.value.push(...pdfs)
    for (const pdf of mergePDFList.value) if (pdf.pdfStatus === 'prepare') void pdf.parsePdf()
  }
  function deletePDF({ idStr }: PDFItem) {
    mergePDFList.value = mergePDFList.value.filter((pdf) => pdf.idStr !== idStr)
  }
  function exchangePDFs(from: number, to: number) {
    mergePDFList.value = moveItem(mergePDFList.value, from, to)
  }

  return { mergePDFList, allPDFsPage, allPDFsSize, pushPDFItems, deletePDF, exchangePDFs }
}
