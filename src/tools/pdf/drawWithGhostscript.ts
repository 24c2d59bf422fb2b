import { spawn } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { availableParallelism, tmpdir } from 'node:os'
import path from 'node:path'
import sharp from 'sharp'
import { PDFCallBack } from '@share/moduleTypes/pdfCallBack.ts'
import { ConvertError } from './convertError.ts'
import { limitScale } from './jobs/drawSheet.ts'
import { type PictureOptions, writePictures } from './jobs/writePictures.ts'
import type { BookPage } from './pageLayout.ts'
import type { PdfFile } from './pdfium/PdfFile.ts'
import type { PdfSource } from './sharing/jobs.ts'
import { type Sheet, toSheets } from './sharing/sheets.ts'

interface ScaledPictures extends PictureOptions {
  /** Pixels a point. */
  size: { scale: number }
}

/** So many pages wait on the disk, uncompressed, for each Ghostscript that runs. */
const PAGES_A_RUN = 8

/** Pages that one run of Ghostscript draws, all at the same scale. */
interface Batch {
  sheets: Sheet[]
  scale: number
}

/** Has the user's Ghostscript draw the pages of the book, given in the order of the options' files. */
export async function drawWithGhostscript(
  file: PdfFile,
  source: PdfSource,
  pages: BookPage[],
  options: ScaledPictures,
  onSheet: () => void
) {
  const batches = toBatches(file, pages, options)
  const drawNext = async () => {
    for (let batch = batches.shift(); batch; batch = batches.shift()) {
      await drawBatch(source, batch, options, onSheet)
    }
  }
  await Promise.all(Array.from({ length: source.threads ?? availableParallelism() }, drawNext))
}

function toBatches(file: PdfFile, pages: BookPage[], { size }: ScaledPictures): Batch[] {
  const batches: Batch[] = []
  // Ghostscript draws pages in the order of the PDF, whatever it is asked.
  for (const sheet of toSheets(pages).sort((a, b) => a.page - b.page)) {
    const scale = limitScale(size.scale, file.pageSize(sheet.page))
    const last = batches.at(-1)
    if (last?.scale === scale && last.sheets.length < PAGES_A_RUN) last.sheets.push(sheet)
    else batches.push({ sheets: [sheet], scale })
  }
  return batches
}

async function drawBatch(source: PdfSource, batch: Batch, options: ScaledPictures, onSheet: () => void) {
  const folder = await mkdtemp(path.join(tmpdir(), 'gs-pages-'))
  try {
    await runGhostscript(source, batch, folder)
    for (const [index, sheet] of batch.sheets.entries()) {
      await cutOut(path.join(folder, `${index + 1}.tif`), sheet, options)
      onSheet()
    }
  } finally {
    await rm(folder, { recursive: true, force: true })
  }
}

const runGhostscript = ({ pdf, password }: PdfSource, { sheets, scale }: Batch, folder: string) =>
  new Promise<void>((resolve, reject) => {
    const args = [
      '-dSAFER',
      '-dBATCH',
      '-dNOPAUSE',
      '-dQUIET',
      '-sDEVICE=tiff24nc',
      `-r${scale * 72}`,
      '-dTextAlphaBits=4',
      '-dGraphicsAlphaBits=4',
      '-dUseCropBox',
      `-sPDFPassword=${password}`,
      `-sPageList=${sheets.map(({ page }) => page + 1).join(',')}`,
      `-sOutputFile=${path.join(folder, '%d.tif')}`,
      pdf
    ]
    const fail = (reason: string) => reject(new ConvertError(PDFCallBack.cpdfOther, `Ghostscript ${reason}.`))
    // On Windows its console program has this name; elsewhere a launcher of ours does.
    spawn('gswin32c', args, { stdio: 'ignore' })
      .on('error', () => fail("can't be started"))
      .on('exit', (code) => (code === 0 ? resolve() : fail(`ended with ${code}`)))
  })

async function cutOut(file: string, sheet: Sheet, options: ScaledPictures) {
  const { width, height } = await sharp(file).metadata()
  for (const { number, crop } of sheet.parts) {
    const left = Math.round(crop.x * width)
    const top = Math.round(crop.y * height)
    const area = {
      left,
      top,
      width: Math.min(Math.round(crop.width * width), width - left),
      height: Math.min(Math.round(crop.height * height), height - top)
    }
    await writePictures(() => sharp(file).extract(area), number, options)
  }
}
