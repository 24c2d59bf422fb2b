import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { BookEditor } from '@share/book/editorData.ts'
import { BookPlaces } from '../BookPlaces.ts'
import { searchJson } from '../jobs/searchJson.ts'
import { readLayout } from '../layoutFile.ts'
import { layOut, openPdf, type SourceOptions, sourceOptions } from '../openSource.ts'
import { readOutline } from '../outline.ts'
import type { BookPage } from '../pageLayout.ts'
import type { PdfFile } from '../pdfium/PdfFile.ts'
import { progressLine, progressOf } from '../progress.ts'
import { shareOut } from '../sharing/shareOut.ts'
import { toSheets } from '../sharing/sheets.ts'

/** Reads the kinds of data that the options ask for: links, search texts, outline. */
export async function extract(options: Map<string, string>) {
  const source = sourceOptions(options)
  const folder = options.get('-W')!
  await mkdir(folder, { recursive: true })
  const file = await openPdf(source)
  const bookPages = (await readLayout(folder)) ?? layOut(file, source).bookPages

  if (options.get('-L') === 'Y') {
    const links = await readBookLinks(file, source, bookPages, options.get('-TEXT2LINK') ?? 'no')
    await writeFile(path.join(folder, 'link.json'), JSON.stringify(links))
  }
  if (options.get('-S') === 'Y') {
    const texts = await writePositions(source, bookPages, folder)
    await writeFile(path.join(folder, 'search_config.js'), `var textForPages = ${searchJson(texts)}`)
  }
  if (options.get('-B') === 'Y') {
    const outline = readOutline(file, new BookPlaces(file, bookPages))
    await writeFile(path.join(folder, 'bookmark.json'), JSON.stringify(outline))
  }
}

async function readBookLinks(file: PdfFile, source: SourceOptions, bookPages: BookPage[], textLinks: string) {
  const places = new BookPlaces(file, bookPages)
  const pageAnnos: NonNullable<BookEditor['pageAnnos'][number]>[] = bookPages.map(() => [])
  const sheets = toSheets(bookPages)
  const report = progressOf(sheets.length, progressLine)
  await shareOut({ job: 'readLinks', options: { textLinks }, ...source }, sheets, (links) => {
    for (const { number, location, target } of links) {
      if ('url' in target) pageAnnos[number - 1].push({ location, action: { url: target.url } })
      else {
        const page = places.numberOf(target)
        if (page) pageAnnos[number - 1].push({ location, action: { pageIndex: String(page) } })
      }
    }
    report()
  })
  return { setting: {}, fixed_pos: 0, pageAnnos } satisfies BookEditor
}

/** Leaves a position file for every page, and gives the pages' texts. */
async function writePositions(source: SourceOptions, bookPages: BookPage[], folder: string) {
  const texts = bookPages.map(() => '')
  const sheets = toSheets(bookPages)
  const report = progressOf(sheets.length, progressLine)
  await shareOut({ job: 'readTexts', options: { folder }, ...source }, sheets, (pages) => {
    for (const { number, text } of pages) texts[number - 1] = text
    report()
  })
  return texts
}
