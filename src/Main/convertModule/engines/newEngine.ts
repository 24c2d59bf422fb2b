import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { getPathSuffix } from '@share/misc/pathNames'
import { getImageInfo } from '../../utils'
import { ERROR_CONVERT_MSG, ERROR_CONVERT_STATUS } from '../convertErrors'
import { mapPages, moveByContent } from '../pageFiles'
import type { SingleFileTask } from '../singleFileTask'
import { type Beat, type EngineOpts, PAGE_RUN_ID, slice, useConvertTool } from './converterRun'
import { parsePDFLSB, wantsExtraction, writeLSB } from './extraction'
import { readPageNames } from './pageList'

// Ends of the engine's slices, in percent of the whole task.
const ENGINE_START_TIME = 10
const NEWENGINE_THUMB_END_TIME = 30
const NEWENGINE_PAGE_END_TIME = 60
const NEWENGINE_LSB_END_TIME = 80
const NEWENGINE_COPY_END_TIME = 90

/** Places of the engine's scratch folder. */
class NewEngineData {
  constructor(private readonly outputDir: string) {}

  get pageDir() {
    return path.join(this.outputDir, 'page')
  }
  get pageJSONPath() {
    return path.join(this.pageDir, 'output.json')
  }
  get thumbDir() {
    return path.join(this.outputDir, 'thumb')
  }
}

/** Renders every page as a large image and a thumbnail. */
export async function useNewEngine(opts: EngineOpts, task: SingleFileTask, beat: Beat) {
  const { pageDir, thumbDir } = new NewEngineData(opts.outputDir)
  const { book } = task.taskOpts
  const { convertOpts } = task
  await Promise.all([pageDir, thumbDir].map((dir) => mkdir(dir, { recursive: true })))
  convertOpts.R ||= 'ALL'
  const { M, Q, WIDEPAGE, G, R, BLEED, maxLength } = convertOpts
  const r2l = Number(convertOpts.r2l) === 1 ? '1' : '0'

  // prettier-ignore
  const thumbArgs = [
    '-W', thumbDir, '-F', opts.pdfPath, '-ID', PAGE_RUN_ID, '-M', M, '-Q', Q, '-WIDEPAGE', WIDEPAGE, '-r2l', r2l,
    '-G', G, '-R', R, '-SIZE', '480', '-report', '1', '-log', '3', '-TO', '0'
  ]
  await useConvertTool(thumbArgs, task, slice(beat, ENGINE_START_TIME, NEWENGINE_THUMB_END_TIME))
  beat(NEWENGINE_THUMB_END_TIME)
  task.checkCancelled()

  // prettier-ignore
  const pageArgs = [
    '-W', pageDir, '-F', opts.pdfPath, '-ID', PAGE_RUN_ID, '-M', M, '-Q', Q, '-r2l', r2l, '-WIDEPAGE', WIDEPAGE,
    '-G', G, '-R', R, '-bleed', BLEED, '-SIZE', maxLength, '-report', '1', '-log', '3', '-TO', '0'
  ]
  await useConvertTool(pageArgs, task, slice(beat, NEWENGINE_THUMB_END_TIME, NEWENGINE_PAGE_END_TIME))
  beat(NEWENGINE_PAGE_END_TIME)
  task.checkCancelled()

  if (wantsExtraction(task)) {
    await parsePDFLSB(opts, task, slice(beat, NEWENGINE_PAGE_END_TIME, NEWENGINE_LSB_END_TIME))
    task.checkCancelled()
    await writeLSB(opts, task)
    beat(NEWENGINE_LSB_END_TIME)
    task.checkCancelled()
  }

  try {
    const pages = await movePageFile(opts, task, slice(beat, NEWENGINE_LSB_END_TIME, NEWENGINE_COPY_END_TIME))
    if (!pages.leafcast_pages.length) throw new Error('The converter made no pages.')
    book.leafcast_pages = pages.leafcast_pages
    book.bookConfig.totalPageCount = pages.leafcast_pages.length
    book.bookConfig.largePageWidth = pages.largePageWidth
    book.bookConfig.largePageHeight = pages.largePageHeight
  } catch (error) {
    task.handleError(ERROR_CONVERT_STATUS.拷贝输出文件失败, ERROR_CONVERT_MSG.拷贝输出文件失败, error)
  }
  if (convertOpts.S === 'Y') book.search_pages = book.leafcast_pages.map((_, index) => ({ index }))
  beat(NEWENGINE_COPY_END_TIME)
}

/** Puts the images into the temporary book under the names of their contents. */
export async function movePageFile({ outputDir }: EngineOpts, task: SingleFileTask, beat: Beat) {
  const { pageDir, pageJSONPath, thumbDir } = new NewEngineData(outputDir)
  const target = task.tempBookProject
  const names = (await readPageNames(pageJSONPath, task.convertOpts.WIDEPAGE)).filter(getPathSuffix)

  const leafcast_pages = await mapPages(names, task, beat, async (name) => {
    const suffix = getPathSuffix(name)
    const { width, height } = await getImageInfo(path.join(pageDir, name))
    const [page, thumb] = await Promise.all([
      moveByContent(path.join(pageDir, name), target.FILES_PAGE_DIR, suffix),
      moveByContent(path.join(thumbDir, name), target.FILES_THUMB_DIR, suffix)
    ])
    return {
      l: `${target.RELATIVE_PAGE_DIR}/${page}`,
      t: `${target.RELATIVE_THUMB_DIR}/${thumb}`,
      w: width,
      h: height
    }
  })
  const firstReadable = leafcast_pages.find(({ w, h }) => w && h)
  return {
    leafcast_pages,
    largePageWidth: firstReadable?.w ?? 0,
    largePageHeight: firstReadable?.h ?? 0
  }
}
