/** A protected PDF with the password that opens it. A `pdfLength` of 0 means that the user gave up. */
export interface PDFPswUpdate {
  password: string
  pdfLength: number
  pdfPath: string
}
