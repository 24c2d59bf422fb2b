import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { getPathSuffix } from '@share/misc/pathNames'
import { PAGE_IMAGES_FOLLOW } from '@share/moduleTypes/pageImagesFollow'
import { getImageInfo } from '../../utils'
import { mapPages, moveByContent, takePages } from '../pageFiles'
import type { SingleFileTask } from '../singleFileTask'
import {
  type Beat,
  type EngineOpts,
  PAGE_RUN_ID,
  r2lFlag,
  slice,
  thumbnailArgs,
  useConvertTool
} from './converterRun'
import { extractLSB } from './extraction'
import { readPageNames } from './pageList'

// Ends of the engine's slices, in percent of the whole task.
const ENGINE_START_TIME = 10
const NEWENGINE_THUMB_END_TIME = 30
const NEWENGINE_PAGE_END_TIME = 60
const NEWENGINE_LSB_END_TIME = 80
const NEWENGINE_COPY_END_TIME = 90

/** Places of the engine's scratch folder. */
const places = (outputDir: string) => ({
  pageDir: path.join(outputDir, 'page'),
  thumbDir: path.join(outputDir, 'thumb')
})

/** Renders every page as a large image and a thumbnail. */
export async function useNewEngine(opts: EngineOpts, task: SingleFileTask, beat: Beat) {
  const { pageDir, thumbDir } = places(opts.outputDir)
  const { convertOpts } = task
  await Promise.all([pageDir, thumbDir].map((dir) => mkdir(dir, { recursive: true })))
  convertOpts.R ||= 'ALL'

  const thumbArgs = thumbnailArgs(thumbDir, opts.pdfPath, convertOpts)
  const thumbBeat = slice(beat, ENGINE_START_TIME, NEWENGINE_THUMB_END_TIME)
  await useConvertTool(thumbArgs, task, thumbBeat, { [PAGE_IMAGES_FOLLOW]: '1' })
  beat(NEWENGINE_THUMB_END_TIME)
  task.checkCancelled()

  // prettier-ignore
  const pageArgs = [
    '-W', pageDir, '-F', opts.pdfPath, '-ID', PAGE_RUN_ID, '-M', convertOpts.M, '-Q', convertOpts.Q,
    '-r2l', r2lFlag(convertOpts), '-WIDEPAGE', convertOpts.WIDEPAGE, '-G', convertOpts.G, '-R', convertOpts.R,
    '-bleed', convertOpts.BLEED, '-SIZE', convertOpts.maxLength, '-report', '1', '-log', '3', '-TO', '0'
  ]
  await useConvertTool(pageArgs, task, slice(beat, NEWENGINE_THUMB_END_TIME, NEWENGINE_PAGE_END_TIME))
  beat(NEWENGINE_PAGE_END_TIME)
  task.checkCancelled()

  const extractionBeat = slice(beat, NEWENGINE_PAGE_END_TIME, NEWENGINE_LSB_END_TIME)
  if (await extractLSB(opts, task, extractionBeat)) beat(NEWENGINE_LSB_END_TIME)
  task.checkCancelled()

  const copyBeat = slice(beat, NEWENGINE_LSB_END_TIME, NEWENGINE_COPY_END_TIME)
  await takePages(task, () => movePageFile(opts, task, copyBeat))
  const { book } = task.taskOpts
  if (convertOpts.S === 'Y') book.search_pages = book.leafcast_pages.map((_, index) => ({ index }))
  beat(NEWENGINE_COPY_END_TIME)
}

/** Puts the images into the temporary book under the names of their contents. */
async function movePageFile({ outputDir }: EngineOpts, task: SingleFileTask, beat: Beat) {
  const { pageDir, thumbDir } = places(outputDir)
  const target = task.tempBookProject
  const names = (await readPageNames(pageDir, task.convertOpts.WIDEPAGE)).filter(getPathSuffix)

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
