import type { PdfFile } from '../../pdfium/PdfFile.ts'
import { bareFunction, withMemory } from '../../pdfium/pdfium.ts'

/** What PDFium finds under numbers of a font, on a page of its own. */
export function glyphsUnder({ pdfium, handle }: PdfFile, font: number, numbers: number[]) {
  const document = pdfium.FPDF_CreateNewDocument()
  const page = pdfium.FPDFPage_New(document, 0, 1, 1)
  const piece = pdfium.FPDFPageObj_CreateTextObj(handle, font, 1)
  withMemory(pdfium, 4 * numbers.length, (at) => {
    pdfium.pdfium.HEAPU32.set(numbers, at >> 2)
    pdfium.FPDFText_SetCharcodes(piece, at, numbers.length)
  })
  pdfium.FPDFPage_InsertObject(page, piece)
  const text = pdfium.FPDFText_LoadPage(page)
  const getCode = bareFunction(pdfium, 'FPDFText_GetUnicode')
  const isGuess = bareFunction(pdfium, 'FPDFText_HasUnicodeMapError')
  const getInk = bareFunction(pdfium, 'FPDFText_GetCharBox')
  const glyphs = withMemory(pdfium, 32, (at) =>
    numbers.map((number, place) => {
      getInk(text, place, at, at + 8, at + 16, at + 24)
      const [bottom, top] = pdfium.pdfium.HEAPF64.subarray((at >> 3) + 2, (at >> 3) + 4)
      return {
        number,
        code: getCode(text, place),
        isGuess: isGuess(text, place) === 1,
        /** How high above the line the ink begins and ends, as shares of the font's size. */
        bottom,
        top
      }
    })
  )
  pdfium.FPDFText_ClosePage(text)
  pdfium.FPDF_ClosePage(page)
  pdfium.FPDF_CloseDocument(document)
  return glyphs
}
