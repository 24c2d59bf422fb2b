import { PDFCallBack } from '@share/moduleTypes/pdfCallBack.ts'
import { ConvertError } from './convertError.ts'
import type { DrawOptions } from './jobs/drawSheet.ts'
import type { PdfSource } from './sharing/jobs.ts'
import { shareOut } from './sharing/shareOut.ts'
import type { Sheet } from './sharing/sheets.ts'

/** Draws sheets into the options' files. Gives the number of those that could be read. */
export async function drawPages(
  source: PdfSource,
  sheets: Sheet[],
  options: DrawOptions,
  onSheet: () => void
) {
  let readable = 0
  await shareOut('drawSheet', options, source, sheets, ({ isReadable }) => {
    if (isReadable) readable++
    onSheet()
  })
  return readable
}

export function failWithoutPages(readable: number) {
  if (!readable) throw new ConvertError(PDFCallBack.cpdfLoadFailed, 'No page of the PDF is readable.')
}
