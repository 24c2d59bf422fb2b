import { PDFCallBack } from '@share/moduleTypes/pdfCallBack.ts'
import type { PictureFacts } from '@share/moduleTypes/pictureFacts.ts'
import { ConvertError } from './convertError.ts'
import type { DrawOptions } from './jobs/drawSheet.ts'
import type { PdfSource } from './PdfSource.ts'
import { shareOut } from './sharing/shareOut.ts'
import type { Sheet } from './sharing/sheets.ts'

/** Draws sheets into the options' files. Tells how many could be read, and of each picture by its number. */
export async function drawPages(
  source: PdfSource,
  sheets: Sheet[],
  options: DrawOptions,
  onSheet: () => void
) {
  let readable = 0
  const pictures: Record<number, PictureFacts> = {}
  await shareOut('drawSheet', options, source, sheets, ({ isReadable, facts }) => {
    Object.assign(pictures, facts)
    if (isReadable) readable++
    onSheet()
  })
  return { readable, pictures }
}

export function failWithoutPages(readable: number) {
  if (!readable) throw new ConvertError(PDFCallBack.cpdfLoadFailed, 'No page of the PDF is readable.')
}
