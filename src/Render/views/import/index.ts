export { uploadPdfCanPass } from './sources/pdfIntake.ts'
export { PDFItem } from './sources/PDFItem.ts'
export { selectImages2Add, SUPPORT_IMAGE_TYPES } from './sources/selectImages2Add.ts'
export { selectPDF } from './sources/selectPDFs.ts'
