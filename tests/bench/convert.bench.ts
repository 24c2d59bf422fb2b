/** Converts a book of 500 pages beside pdftoppm, one process a core, imports it in the window, and reads one of 1 GB. */
import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, mkdtemp, rm, stat } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { CONVERTER, convert, toolCommand } from '../converter/run.ts'
import { importPdf } from '../harness/importPdf.ts'
import { startProgram } from '../harness/program.ts'
import { writeIllustratedBook, writeScannedBook } from './largePdf.ts'
import { report, seconds } from './measure.ts'

const PAGES = 500
const LONG_SIDE = '3000'

export default async function () {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'convert-bench-'))
  const place = (name: string) => path.join(folder, name)
  try {
    const book = place('book.pdf')
    await writeIllustratedBook(book, PAGES)
    const images = () =>
      convert({
        '-W': place('page'),
        '-F': book,
        '-M': 'jpg',
        '-Q': '90',
        '-bleed': '0',
        '-SIZE': LONG_SIDE,
        '-TO': '0'
      })
    const texts = () => convert({ '-W': place('search'), '-F': book, '-TO': '1', '-S': 'Y' })

    const pages = await seconds(images)
    const peer = await seconds(() => drawWithPeer(book, place('peer')))
    report(`${PAGES} page images`, pages, { name: 'pdftoppm', time: peer })
    await mkdir(place('thumb'))
    report('thumbnails in passing', (await seconds(images)) - pages)
    report('search texts', await seconds(texts))
    report('import, until the book shows', await importTime(book))

    const scans = place('scans.pdf')
    await writeScannedBook(scans, 1000)
    const size = Math.round((await stat(scans)).size / 2 ** 20)
    const most = await mostMemory([
      '-W',
      place('scans'),
      '-F',
      scans,
      '-M',
      'jpg',
      '-SIZE',
      LONG_SIDE,
      '-TO',
      '0'
    ])
    console.log(`  1000 scans of ${size} MB: no process takes more than ${most} MB of memory`)
  } finally {
    await rm(folder, { recursive: true, force: true })
  }
}

/** From the press of "Import" to the first pages in the live preview. */
async function importTime(book: string) {
  const program = await startProgram()
  try {
    await importPdf(program, book)
    const start = performance.now()
    const preview = await program.preview()
    await preview.waitForFunction(() => performance.getEntriesByName('first pages').length)
    return (performance.now() - start) / 1000
  } finally {
    await program.stop()
  }
}

/** As many processes as there are cores share the pages. */
async function drawWithPeer(book: string, folder: string) {
  await mkdir(folder, { recursive: true })
  const processes = os.availableParallelism()
  const share = Math.ceil(PAGES / processes)
  const draw = (index: number) => {
    const [first, last] = [index * share + 1, Math.min((index + 1) * share, PAGES)]
    const options = [
      '-jpeg',
      '-jpegopt',
      'quality=90',
      '-scale-to',
      LONG_SIDE,
      '-f',
      `${first}`,
      '-l',
      `${last}`
    ]
    return once(spawn('pdftoppm', [...options, book, path.join(folder, 'page')]), 'exit')
  }
  await Promise.all(Array.from({ length: processes }, (_, index) => draw(index)))
}

/** The most megabytes that the converter or one of its helpers has held. */
async function mostMemory(args: string[]) {
  const converter = spawn(...toolCommand(CONVERTER, args), { stdio: 'ignore' })
  let most = 0
  while (converter.exitCode === null) {
    const sizes = execFileSync('ps', ['-o', 'rss=', '-p', `${converter.pid}`, '--ppid', `${converter.pid}`])
    most = Math.max(most, ...String(sizes).trim().split(/\s+/).map(Number))
    await sleep(100)
  }
  return Math.round(most / 1024)
}
