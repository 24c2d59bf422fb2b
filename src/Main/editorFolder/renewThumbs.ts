import path from 'node:path'
import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { fitPage } from '@share/drawing/fitPage.ts'
import type { ProjectDirectory } from '../bookSkeleton/index.ts'
import { logger } from '../logger/index.ts'
import { fetchFileMd5, limit, replaceFile } from '../utils/index.ts'
import type { OpenOffscreen } from './CaptureWindow.ts'
import { copyEditorPage, removeStaticFolder } from './editorFolder.ts'
import { PageDrawer } from './PageDrawer.ts'

/** The longer side, as of the thumbnails that an import makes. */
const SIDE = 480

/** Only for a browser that hangs: the book's owner would wait for ever. */
const PAGE_WITHIN_MS = 60_000

/** While the window draws one page, it hands over another. */
const AT_ONCE = 2

/**
 * Gives the pages at these places, counted from 0, thumbnails that also show what the page editor has placed there, and
 * names them in the record of the book. A page that can't be drawn keeps its former one.
 */
export async function renewThumbs(
  directory: ProjectDirectory,
  book: BookConfigProto,
  places: number[],
  openOffscreen: OpenOffscreen
) {
  if (!places.length) return
  const { largePageWidth, largePageHeight } = book.bookConfig
  const page = { width: Number(largePageWidth), height: Number(largePageHeight) }
  const { width, height } = fitPage(page, { width: SIDE, height: SIDE }, false)
  const drawer = new PageDrawer(openOffscreen, { width: Math.round(width), height: Math.round(height) })
  const draw = async (place: number) => {
    const timer = setTimeout(() => drawer.close(new Error('It took too long.')), PAGE_WITHIN_MS)
    try {
      const picture = await drawer.draw(place)
      const thumb = `${directory.RELATIVE_THUMB_DIR}/${await fetchFileMd5()}.jpg`
      await replaceFile(path.join(directory.dir, thumb), picture)
      book.leafcast_pages[place].t = thumb
    } finally {
      clearTimeout(timer)
    }
  }
  const tell = (error: Error) => logger.error('A thumbnail lacks the placed elements:', error.message)
  try {
    await copyEditorPage(directory)
    await drawer.open(directory.FILES_EDITOR_INDEX_HTML_FILE, book)
    const inTurn = limit(AT_ONCE)
    await Promise.all(places.map((place) => inTurn(() => draw(place)).catch(tell)))
  } catch (error) {
    tell(error as Error)
  } finally {
    await drawer.close()
    await removeStaticFolder()
  }
}
