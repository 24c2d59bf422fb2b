export { ERROR_PDF, PDF_MAX_PAGE, PDF_MAX_SIZE, uploadPdfCanPass } from './sources/pdfIntake.ts'
export { formatMegabytes, PDFItem } from './sources/PDFItem.ts'
export { selectImages2Add, SUPPORT_IMAGE_TYPES } from './sources/selectImages2Add.ts'
export { onlyPDFs, selectFolderPDFs, selectPDF, selectPDFs } from './sources/selectPDFs.ts'
export { buildImageRequest, buildPDFRequest } from './buildConvertRequest.ts'
export { default as ConvertDialog } from './ConvertDialog.vue'
export { reportEnd } from './reportEnd.ts'
export { default as ConvertSettings } from './settings/ConvertSettings.vue'
export { default as PageRange } from './settings/PageRange.vue'
export { default as SettingSection } from './settings/SettingSection.vue'
export { default as ImportMultiImage } from './sources/ImportMultiImage.vue'
export { default as PdfField } from './sources/PdfField.vue'
export { useChosenPDF } from './sources/useChosenPDF.ts'
export { useImages } from './sources/useImages.ts'
export { useSinglePDF } from './sources/useSinglePDF.ts'
export { useConversion } from './useConversion.ts'
export { useConvertSettings } from './useConvertSettings.ts'
export {
  cancelConvert,
  createConvertTask,
  endConvert,
  getConvertProgress,
  startConvert
} from './convertClient.ts'
export { getPDFPSWProxy } from './pdf/loadReader.ts'
export { NEEDS_PASSWORD, readPDFInfo } from './pdf/readPDFInfo.ts'
