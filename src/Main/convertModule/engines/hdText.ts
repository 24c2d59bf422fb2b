import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { getPathSuffix } from '@share/misc/pathNames.ts'
import { type SinglePage, singlePageReader } from '@share/moduleTypes/singlePage.ts'
import { logger } from '../../logger/index.ts'
import { failingAs, getImageInfo } from '../../utils/index.ts'
import { ERROR_CONVERT_HDTEXT } from '../convertErrors.ts'
import { collectPages, mapPages, moveByContent } from '../pageFiles.ts'
import {
  type Beat,
  type ConvertedBook,
  ENGINE_START_TIME,
  type EngineOpts,
  type EngineTask,
  loggableArgs,
  PAGE_RUN_ID,
  r2lFlag,
  sideBySide,
  slice,
  thumbnailArgs,
  useConvertTool
} from './converterRun.ts'
import { extractLSB } from './extraction.ts'
import { readPageNames } from './pageList.ts'
import { handleHDPdf, hdPlaces } from './protectPages.ts'

// Ends of the engine's slices, in percent of the whole task.
const HDTEXT_THUMB_END_TIME = 20
const HDTEXT_PAGE_END_TIME = 30
const HDTEXT_ZIP_END_TIME = 50
const HDTEXT_LSB_END_TIME = 70
const HDTEXT_COPY_END_TIME = 90

/** Keeps every page as a small protected PDF, so that its text stays sharp at any size. */
export async function useHDText(opts: EngineOpts, task: EngineTask, beat: Beat): Promise<ConvertedBook> {
  const { pageDir, thumbDir } = hdPlaces(opts.outputDir)
  await Promise.all([pageDir, thumbDir].map((dir) => mkdir(dir, { recursive: true })))
  const [thumbBeat, pageBeat, zipBeat, extractionBeat] = sideBySide(beat, [
    ENGINE_START_TIME,
    HDTEXT_THUMB_END_TIME,
    HDTEXT_PAGE_END_TIME,
    HDTEXT_ZIP_END_TIME,
    HDTEXT_LSB_END_TIME
  ])
  const sizes: PageSizes = new Map()
  const split = (onPage: (page: SinglePage) => void) =>
    splitPages(opts, task, pageBeat, (page) => {
      sizes.set(page.name, { w: page.w, h: page.h })
      onPage(page)
    })
  // Texts and links follow the thumbnail run's layout of the book, which stands once that run reports.
  const layout = Promise.withResolvers<void>()
  const [extracted] = await Promise.all([
    layout.promise.then(() => extractLSB(opts, task, extractionBeat)),
    handleHDPdf(opts, task, zipBeat, split),
    makeThumbnails(opts, task, (progress) => {
      layout.resolve()
      thumbBeat(progress)
    })
  ])
  task.checkCancelled()

  const copyBeat = slice(beat, HDTEXT_LSB_END_TIME, HDTEXT_COPY_END_TIME)
  const converted = await collectPages(task, () => moveHDPageFile(opts, sizes, task, copyBeat))
  beat(HDTEXT_COPY_END_TIME)
  return { ...converted, ...extracted }
}

async function makeThumbnails({ pdfPath, outputDir }: EngineOpts, task: EngineTask, beat: Beat) {
  const args = thumbnailArgs(hdPlaces(outputDir).thumbDir, pdfPath, task.convertOpts)
  logger.info('use HDText engine, thumbCMD: ' + loggableArgs(args))
  await failingAs(ERROR_CONVERT_HDTEXT.导出缩略图失败, () => useConvertTool(args, task, beat))
  task.checkCancelled()
  beat(100)
}

async function splitPages(
  { pdfPath, outputDir }: EngineOpts,
  task: EngineTask,
  beat: Beat,
  onPage: (page: SinglePage) => void
) {
  const { convertOpts } = task
  // prettier-ignore
  const args = [
    '-W', hdPlaces(outputDir).pageDir, '-F', pdfPath, '-ID', PAGE_RUN_ID, '-r2l', r2lFlag(convertOpts),
    '-WIDEPAGE', convertOpts.WIDEPAGE, '-G', convertOpts.G, '-R', convertOpts.R,
    '-div_pdf', '1', '-report', '0', '-log', '3', '-TO', '1', '-limit', '1000'
  ]
  logger.info('use HDText engine, pageCMD: ' + loggableArgs(args))
  await failingAs(ERROR_CONVERT_HDTEXT.导出单页PDF失败, () =>
    useConvertTool(args, task, beat, { onOutput: singlePageReader(onPage) })
  )
  task.checkCancelled()
  beat(100)
}

/** In points, by the names of the single-page PDFs. */
type PageSizes = Map<string, { w: number; h: number }>

/** Puts the pages' zips and thumbnails into the temporary book. A page's place in the list picks its zip and PDF. */
async function moveHDPageFile({ outputDir }: EngineOpts, sizes: PageSizes, task: EngineTask, beat: Beat) {
  const { thumbDir, zipDir } = hdPlaces(outputDir)
  const target = task.tempBookProject
  const names = await readPageNames(thumbDir, task.convertOpts.WIDEPAGE)

  const pages = await mapPages(names, task, beat, async (name, index) => {
    const thumb = path.join(thumbDir, name)
    const size = await getPageLargeWhFromPdfOrThumb(sizes, index, thumb)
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
  const [first] = pages
  return { pages, size: { width: first?.w ?? 0, height: first?.h ?? 0 } }
}

/** The page's size in points, or its thumbnail's in pixels when the PDF can't be read. */
async function getPageLargeWhFromPdfOrThumb(sizes: PageSizes, index: number, thumbPath: string) {
  const size = sizes.get(`${index + 1}.pdf`)
  if (size?.w && size.h) return size
  const { width, height } = await getImageInfo(thumbPath)
  return { w: width, h: height }
}
