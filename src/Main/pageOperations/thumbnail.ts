import { rename } from 'node:fs/promises'
import path from 'node:path'
import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { isDrawn } from '@share/drawing/drawItem.ts'
import { thumbSize } from '@share/drawing/fitPage.ts'
import type { ThumbOrder } from '@share/moduleTypes/editor.ts'
import { writeInConfigJs } from '../bookFiles/index.ts'
import type { ProjectDirectory } from '../bookSkeleton/index.ts'
import { ThumbTask } from '../editor/index.ts'
import { removeStaticFolder, type OpenOffscreen } from '../editorFolder/index.ts'
import { inTurn } from '../fileModule/index.ts'
import { logger } from '../logger/index.ts'
import { isMediaEditorInForce, readMediaEditor } from '../pageFiles/index.ts'

/** A replaced page's thumbnail shows the elements that the page has kept. Without them it is still the page's. */
export async function drawKeptItems(
  book: ProjectDirectory,
  config: BookConfigProto,
  position: number,
  openOffscreen: OpenOffscreen
) {
  try {
    const thumb = await drawThumb(book, config.leafcast_pages[position], position, openOffscreen)
    if (!thumb) return
    config.leafcast_pages[position].t = thumb
    await inTurn(() => writeInConfigJs(config, book.JAVASCRIPT_CONFIG_FILE))
  } catch (error) {
    logger.error('The thumbnail lacks the kept elements:', (error as Error).message)
  }
}

async function drawThumb(
  book: ProjectDirectory,
  page: BookConfigProto['leafcast_pages'][number],
  position: number,
  openOffscreen: OpenOffscreen
) {
  if (!(await isMediaEditorInForce(book))) return undefined
  const { pages, pageConfig } = await readMediaEditor(book.FILES_EDITOR_CONFIG_FILE)
  const items = pages[position]?.items?.filter(isDrawn) ?? []
  if (!items.length) return undefined
  const { default: sharp } = await import('sharp')
  const thumb = await sharp(path.join(book.dir, page.t)).metadata()
  const { pageWidth = thumb.width, pageHeight = thumb.height } = pageConfig
  const size = thumbSize(thumb, { width: pageWidth, height: pageHeight })
  const order = { page, items, pageConfig, width: size.width, height: size.height } as ThumbOrder
  const task = new ThumbTask(book.dir, JSON.stringify(order), openOffscreen)
  try {
    await task.start()
  } finally {
    await removeStaticFolder()
  }
  const drawn = `${book.RELATIVE_THUMB_DIR}/${path.basename(task.thumbPath)}`
  await rename(path.join(book.FILES_EDITOR_DIR, task.thumbPath), path.join(book.dir, drawn))
  return drawn
}
