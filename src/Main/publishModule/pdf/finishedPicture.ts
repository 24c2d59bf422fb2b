import { readFile } from 'node:fs/promises'
import type { LeafcastPage } from '@share/book/blocks.ts'
import { isPageFile } from '@share/book/pageFile.ts'
import { isDrawn } from '@share/drawing/drawItem.ts'
import { fitPage, type Extent } from '@share/drawing/fitPage.ts'
import type { PlacedItem } from '@share/book/placedItems.ts'
import { placeInside } from '../../utils/index.ts'

/** The page's own JPEG, where drawing the page at `size` would only give that picture again. */
export async function finishedPicture(
  bookDir: string,
  page: LeafcastPage,
  items: PlacedItem[],
  size: Extent
): Promise<Buffer | undefined> {
  const file = placeInside(bookDir, page.l)
  if (!file || isPageFile(page.n) || items.some(isDrawn)) return
  const { default: sharp } = await import('sharp')
  try {
    const picture = await readFile(file)
    const { format, space, exif, icc, width, height } = await sharp(picture).metadata()
    // A browser turns a picture and shifts its colours by what the file says; a PDF reader would not.
    const isPlain = format === 'jpeg' && space !== 'cmyk' && !exif && !icc
    const shown = fitPage({ width, height }, size, false)
    return isPlain && shown.width === size.width && shown.height === size.height ? picture : undefined
  } catch {
    // Drawing it fails too, and tells why.
    return undefined
  }
}
