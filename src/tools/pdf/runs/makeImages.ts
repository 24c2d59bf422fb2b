import { existsSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { PAGE_IMAGES_FOLLOW } from '@share/moduleTypes/pageImagesFollow.ts'
import { drawPages } from '../drawPages.ts'
import { writeLayout } from '../layoutFile.ts'
import { layOut, openPdf, sourceOptions } from '../openSource.ts'
import type { BookPage } from '../pageLayout.ts'
import { progressLine, progressOf } from '../progress.ts'

/** Draws every page in the given size, and lists the pictures in output.json. */
export async function makeImages(options: Map<string, string>) {
  const source = sourceOptions(options)
  const folder = options.get('-W')!
  const format = options.get('-M') === 'png' ? 'png' : 'jpg'
  const { byPdfPage, bookPages } = layOut(await openPdf(source), source)
  await mkdir(folder, { recursive: true })
  await writeLayout(folder, bookPages)

  const names = byPdfPage.map((pages, index) => pageNames(pages, index + 1, format))
  const filesIn = (dir: string) =>
    Object.fromEntries(names.flat().map((name, index) => [index + 1, path.join(dir, name)]))
  // Only the run for the page images is told of the trimming.
  const thumbDir = options.has('-bleed') ? path.join(folder, '../thumb') : ''
  if (!process.env[PAGE_IMAGES_FOLLOW]) {
    await drawPages(
      source,
      byPdfPage.flat(),
      {
        format,
        quality: Number(options.get('-Q')) || 90,
        size: { longest: Number(options.get('-SIZE')) || 1280 },
        files: filesIn(folder),
        thumbnails: existsSync(thumbDir) ? filesIn(thumbDir) : undefined
      },
      progressOf(byPdfPage.length, progressLine)
    )
  }
  const list = Object.fromEntries(names.map((halves, index) => [index + 1, halves.join('|')]))
  await writeFile(path.join(folder, 'output.json'), JSON.stringify(list))
}

function pageNames(pages: BookPage[], number: number, format: string) {
  const name = String(number).padStart(4, '0')
  return pages.length === 1 ? [`${name}.${format}`] : [`${name}a.${format}`, `${name}b.${format}`]
}
