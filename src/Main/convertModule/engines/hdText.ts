import { randomInt } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, readdir } from 'node:fs/promises'
import path from 'node:path'
import { getPathSuffix } from '@share/misc/pathNames.ts'
import { logger } from '../../logger/index.ts'
import { getImageInfo } from '../../utils/index.ts'
import { ERROR_CONVERT_HDTEXT, failingAs } from '../convertErrors.ts'
import { mapPages, moveByContent, takePages } from '../pageFiles.ts'
import { runHelper } from '../runHelper.ts'
import type { SingleFileTask } from '../singleFileTask.ts'
import {
  type Beat,
  type EngineOpts,
  FILE_RUN_ID,
  loggableArgs,
  PAGE_RUN_ID,
  r2lFlag,
  slice,
  thumbnailArgs,
  useConvertTool
} from './converterRun.ts'
import { extractLSB } from './extraction.ts'
import { firstPageSize } from './firstPageSize.ts'
import { readPageNames } from './pageList.ts'

// Ends of the engine's slices, in percent of the whole task.
const ENGINE_START_TIME = 10
const HDTEXT_THUMB_END_TIME = 20
const HDTEXT_PAGE_END_TIME = 30
const HDTEXT_ZIP_END_TIME = 50
const HDTEXT_LSB_END_TIME = 70
const HDTEXT_COPY_END_TIME = 90

/** Places of the engine's scratch folder. The single-page PDFs and their zips are named by their number from 1. */
const places = (outputDir: string) => ({
  pageDir: path.join(outputDir, 'page'),
  thumbDir: path.join(outputDir, 'thumb'),
  /** The protected rewrites. */
  pswDir: path.join(outputDir, 'psw'),
  zipDir: path.join(outputDir, 'zip')
})

/** Keeps every page as a small protected PDF, so that its text stays sharp at any size. */
export async function useHDText(opts: EngineOpts, task: SingleFileTask, beat: Beat) {
  const { pageDir, thumbDir } = places(opts.outputDir)
  const { convertOpts } = task
  await Promise.all([pageDir, thumbDir].map((dir) => mkdir(dir, { recursive: true })))

  const thumbArgs = thumbnailArgs(thumbDir, opts.pdfPath, convertOpts)
  logger.info('use HDText engine, thumbCMD: ' + loggableArgs(thumbArgs))
  await failingAs(ERROR_CONVERT_HDTEXT.导出缩略图失败, () =>
    useConvertTool(thumbArgs, task, slice(beat, ENGINE_START_TIME, HDTEXT_THUMB_END_TIME))
  )
  beat(HDTEXT_THUMB_END_TIME)
  task.checkCancelled()

  // prettier-ignore
  const pageArgs = [
    '-W', pageDir, '-F', opts.pdfPath, '-ID', PAGE_RUN_ID, '-r2l', r2lFlag(convertOpts),
    '-WIDEPAGE', convertOpts.WIDEPAGE, '-G', convertOpts.G, '-R', convertOpts.R,
    '-div_pdf', '1', '-report', '0', '-log', '3', '-TO', '1', '-limit', '1000'
  ]
  logger.info('use HDText engine, pageCMD: ' + loggableArgs(pageArgs))
  await failingAs(ERROR_CONVERT_HDTEXT.导出单页PDF失败, () =>
    useConvertTool(pageArgs, task, slice(beat, HDTEXT_THUMB_END_TIME, HDTEXT_PAGE_END_TIME))
  )
  beat(HDTEXT_PAGE_END_TIME)
  task.checkCancelled()

  await handleHDPdf(opts, task, slice(beat, HDTEXT_PAGE_END_TIME, HDTEXT_ZIP_END_TIME))
  beat(HDTEXT_ZIP_END_TIME)
  task.checkCancelled()

  const extractionBeat = slice(beat, HDTEXT_ZIP_END_TIME, HDTEXT_LSB_END_TIME)
  if (await extractLSB(opts, task, extractionBeat)) beat(HDTEXT_LSB_END_TIME)
  task.checkCancelled()

  const copyBeat = slice(beat, HDTEXT_LSB_END_TIME, HDTEXT_COPY_END_TIME)
  await takePages(task, () => moveHDPageFile(opts, task, copyBeat))
  beat(HDTEXT_COPY_END_TIME)
}

/** Protects every single-page PDF with a password of its own, and zips it. */
async function handleHDPdf({ outputDir }: EngineOpts, task: SingleFileTask, beat: Beat) {
  const { pageDir, pswDir, zipDir } = places(outputDir)
  await Promise.all([pswDir, zipDir].map((dir) => mkdir(dir, { recursive: true })))
  const names = await readdir(pageDir)
  if (!names.length) throw new Error('EMPTY PDF LIST')

  for (const [index, name] of names.entries()) {
    task.checkCancelled()
    const password = getPassword()
    const protectedPdf = path.join(pswDir, name)
    await protectPdf(path.join(pageDir, name), protectedPdf, password, task)
    task.checkCancelled()

    const zip = path.join(zipDir, name.replace('pdf', 'zip'))
    // prettier-ignore
    const zipArgs = ['-W', zip, '-F', protectedPdf, '-ID', FILE_RUN_ID, '-TO', '1', '-zip_pdf', '-G', password]
    await useConvertTool(zipArgs, task, () => {}).catch(() => {
      throw new Error(ERROR_CONVERT_HDTEXT.PDF压缩失败)
    })
    beat(((index + 1) * 100) / names.length)
  }
}

/** Has Ghostscript, as the user installed it, rewrite a page with smaller pictures and a password. */
async function protectPdf(from: string, to: string, password: string, task: SingleFileTask) {
  const resolution = task.convertOpts.textDefinition
  const args = [
    '-sDEVICE=pdfwrite',
    '-dNEWPDF=false',
    '-dDownsampleColorImages=true',
    '-dDownsampleGrayImages=true',
    '-dDownsampleMonoImages=true',
    `-dColorImageResolution=${resolution}`,
    `-dGrayImageResolution=${resolution}`,
    `-dMonoImageResolution=${resolution}`,
    '-dColorImageDownsampleThreshold=1.0',
    '-dGrayImageDownsampleThreshold=1.0',
    '-dMonoImageDownsampleThreshold=1.0',
    '-dDetectDuplicateImages=true',
    '-dCompatibilityLevel=1.4',
    '-dPDFSETTINGS=/prepress',
    '-dNOPAUSE',
    '-dQUIET',
    '-dBATCH',
    `-sOwnerPassword=${password}`,
    `-sUserPassword=${password}`,
    `-sOutputFile=${to}`,
    from
  ]
  const code = await runHelper(task, 'process', 'gswin32c', args).catch(() => null)
  if (code !== 0 && !task.isCancelled) throw new Error(ERROR_CONVERT_HDTEXT.PDF加密失败)
}

/** Six digits, new for every page. The page's zip is the only place that keeps them. */
const getPassword = () => Array.from({ length: 6 }, () => randomInt(10)).join('')

/** Puts the pages' zips and thumbnails into the temporary book. A page's place in the list picks its zip and PDF. */
async function moveHDPageFile({ outputDir }: EngineOpts, task: SingleFileTask, beat: Beat) {
  const { pageDir, thumbDir, zipDir } = places(outputDir)
  const target = task.tempBookProject
  const names = await readPageNames(thumbDir, task.convertOpts.WIDEPAGE)
  const bookSize = existsSync(path.join(pageDir, '1.pdf'))
    ? await getPageLargeWhFromPdfOrThumb(path.join(pageDir, '1.pdf'), path.join(thumbDir, names[0]))
    : { w: 0, h: 0 }

  const leafcast_pages = await mapPages(names, task, beat, async (name, index) => {
    const thumb = path.join(thumbDir, name)
    const size = await getPageLargeWhFromPdfOrThumb(path.join(pageDir, `${index + 1}.pdf`), thumb)
    const [zipName, thumbName] = await Promise.all([
      moveByContent(path.join(zipDir, `${index + 1}.zip`), target.FILES_PAGE_DIR, 'zip'),
      moveByContent(thumb, target.FILES_THUMB_DIR, getPathSuffix(name))
    ])
    return {
      l: 'none',
      n: `${target.RELATIVE_PAGE_DIR}/${zipName}`,
      t: `${target.RELATIVE_THUMB_DIR}/${thumbName}`,
      ...size
    }
  })
  return { leafcast_pages, largePageWidth: bookSize.w, largePageHeight: bookSize.h }
}

/** The page's size in points, or its thumbnail's in pixels when the PDF can't be read. */
async function getPageLargeWhFromPdfOrThumb(pagePdfPath: string, thumbPath: string) {
  const size = existsSync(pagePdfPath) && (await firstPageSize(pagePdfPath))
  if (size) return size
  const { width, height } = await getImageInfo(thumbPath)
  return { w: width, h: height }
}
