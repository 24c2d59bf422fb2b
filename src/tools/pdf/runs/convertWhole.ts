import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { BookEditor } from '@share/book/editorData.ts'
import { escapeMarkup } from '@share/tools/escapeMarkup.ts'
import sharp from 'sharp'
import { readBookLinks, writeSearchTexts } from '../bookData.ts'
import { BookPlaces } from '../BookPlaces.ts'
import { drawPages } from '../drawPages.ts'
import { drawWithGhostscript } from '../drawWithGhostscript.ts'
import { layOut, openPdf, type SourceOptions } from '../openSource.ts'
import { readOutline } from '../outline.ts'
import { progressOf } from '../progress.ts'

interface WholeOptions extends SourceOptions {
  folder: string
  format: 'jpg' | 'png'
  quality: number
  dotsPerInch: number
  usesGhostscript: boolean
  hasLinks: boolean
  hasTexts: boolean
  hasOutline: boolean
}

const POINTS_AN_INCH = 72

/** Makes all that a book needs of its PDF in one run. */
export async function convertWhole(options: WholeOptions) {
  const { folder, format } = options
  const file = await openPdf(options)
  const { bookPages } = layOut(file, options)
  const [largeDir, thumbDir, searchDir] = ['large', 'thumb', 'search'].map((name) =>
    path.join(folder, 'files', name)
  )
  await Promise.all([largeDir, thumbDir, searchDir].map((dir) => mkdir(dir, { recursive: true })))

  // The names of the pictures are listed, not sorted by number.
  const names = bookPages.map((_, index) => `${String(index + 1).padStart(5, '0')}.${format}`)
  const filesIn = (dir: string) =>
    Object.fromEntries(names.map((name, index) => [index + 1, path.join(dir, name)]))
  const pictures = {
    format,
    quality: options.quality,
    size: { scale: options.dotsPerInch / POINTS_AN_INCH },
    files: filesIn(largeDir),
    thumbnails: filesIn(thumbDir)
  }
  const report = progressOf(new Set(bookPages.map(({ page }) => page)).size, (percentage) =>
    String(Math.floor(percentage))
  )
  if (options.usesGhostscript) await drawWithGhostscript(file, options, bookPages, pictures, report)
  else await drawPages(options, bookPages, pictures, report)

  if (options.hasTexts) {
    await writeSearchTexts(options, bookPages, searchDir, path.join(searchDir, 'book_config.js'))
  }
  const links = options.hasLinks ? await readBookLinks(file, options, bookPages, 'no') : null
  const outline = options.hasOutline ? readOutline(file, new BookPlaces(file, bookPages)) : null
  const { width, height } = await sharp(path.join(largeDir, names[0])).metadata()
  await writeFile(
    path.join(folder, 'FXMLSTR.xml'),
    toXml({ pageWidth: width, pageHeight: height, link: links, ols: outline })
  )
}

/** The reader looks for all elements, whatever was asked for. */
const toXml = (items: {
  pageWidth: number
  pageHeight: number
  link: BookEditor | null
  ols: object | null
}) =>
  `<?xml version="1.0" encoding="UTF-8"?>\n<Items>${Object.entries(items)
    .map(([name, value]) => `<${name}>${value === null ? '' : toXmlText(JSON.stringify(value))}</${name}>`)
    .join('')}</Items>\n`

/** What XML can't hold stays readable as JSON. */
const toXmlText = (json: string) =>
  escapeMarkup(json.replace(/[\ufffe\uffff]/g, (character) => `\\u${character.charCodeAt(0).toString(16)}`))
