import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { PDFCallBack } from '@share/moduleTypes/pdfCallBack.ts'
import { readBookLinks, writeSearchTexts } from '../bookData.ts'
import { BookPlaces } from '../BookPlaces.ts'
import { failingAs } from '../convertError.ts'
import { readLayout } from '../layoutFile.ts'
import { layOut, openPdf, sourceOptions } from '../openSource.ts'
import { readOutline } from '../outline.ts'

/** Reads the kinds of data that the options ask for: links, search texts, outline. */
export async function extract(options: Map<string, string>) {
  const source = sourceOptions(options)
  const folder = options.get('-W')!
  await mkdir(folder, { recursive: true })
  const file = await openPdf(source)
  const bookPages = (await readLayout(folder)) ?? layOut(file, source).bookPages

  const isWanted = (kind: string) => options.get(kind) === 'Y'
  if (isWanted('-L')) {
    await failingAs(PDFCallBack.cpdfLinks, async () => {
      const place = path.join(folder, 'link.json')
      const textLinks = options.get('-TEXT2LINK') ?? 'no'
      const links = await readBookLinks(file, source, bookPages, textLinks, place)
      await writeFile(place, JSON.stringify(links))
    })
  }
  if (isWanted('-S')) {
    await failingAs(PDFCallBack.cpdfSearch, () =>
      writeSearchTexts(source, bookPages, folder, path.join(folder, 'search_config.js'))
    )
  }
  if (isWanted('-B')) {
    await failingAs(PDFCallBack.cpdfBookmark, async () => {
      const outline = readOutline(file, new BookPlaces(file, bookPages))
      await writeFile(path.join(folder, 'bookmark.json'), JSON.stringify(outline))
    })
  }
}
