import { writeFile } from 'node:fs/promises'
import path from 'node:path'
import { searchJson } from '@share/book/searchJson.ts'
import { searchTextFile } from '@share/book/searchTexts.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import type { Sheet } from '../sharing/sheets.ts'
import { boxInPart, withPageText } from './PageText.ts'
import { toWords } from './words/toWords.ts'

interface TextOptions {
  folder: string
}

interface BookPageText {
  number: number
  text: string
}

/** Writes where the words of each book page stand, also for a page without any, and returns its text. */
export async function readTexts(
  page: PdfPage | null,
  sheet: Sheet,
  { folder }: TextOptions
): Promise<BookPageText[]> {
  const words = (page && withPageText(page, toWords)) ?? []
  return Promise.all(
    sheet.parts.map(async ({ number, crop }) => {
      const positions = words.flatMap(({ word, box }) => {
        const place = boxInPart(box, crop)
        return place ? [{ word, x: place.x, y: place.y, w: place.width, h: place.height }] : []
      })
      await writeFile(
        path.join(folder, searchTextFile(number)),
        `positionForPages[${number - 1}] = ${searchJson({ page: number, positions })}`
      )
      return {
        number,
        text: positions
          .map(({ word }) => word)
          .join('')
          .trimEnd()
      }
    })
  )
}
