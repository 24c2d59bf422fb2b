// The PDF reader is large and not always needed: it is loaded on first use.
export const getPDFProxy = async () => (await import('./pdfUtils.ts')).getPDFDocumentProxy
export const getPDFPSWProxy = async () => (await import('./pdfUtils.ts')).checkPDFPassword
