/** What a batch costs beyond its conversions, whether it keeps memory, and how a long list scrolls. */
import { copyFile, mkdir, readFile } from 'node:fs/promises'
import path from 'node:path'
import { addFolder, cardsAre } from '../harness/batch.ts'
import { writePdf } from '../harness/importPdf.ts'
import { startProgram, type Program } from '../harness/program.ts'
import { report } from './measure.ts'
import { press } from '../harness/user.ts'

const BOOKS = 50
const CARDS = 500

async function folderOf({ home }: Program, count: number) {
  const folder = path.join(home, String(count))
  const file = (index: number) => path.join(folder, `${index}.pdf`)
  await mkdir(folder)
  await writePdf(file(0), [...'ABCDEFGHIJ'])
  for (let index = 1; index < count; index++) await copyFile(file(0), file(index))
  return folder
}

async function memoryAfter({ page, pid }: Program, books: number) {
  await page.waitForFunction(
    (books) => document.querySelectorAll('[data-status=success]').length >= books,
    { timeout: 0, polling: 100 },
    books
  )
  await (await page.createCDPSession()).send('HeapProfiler.collectGarbage')
  const inWindow = (await page.metrics()).JSHeapUsedSize! / 2 ** 20
  const inMain = Number(/VmRSS:\s+(\d+)/.exec(await readFile(`/proc/${pid}/status`, 'utf8'))![1]) / 1024
  console.log(
    `  after ${books} books: ${inWindow.toFixed(0)} MB in the window, ${inMain.toFixed(0)} MB in the main process`
  )
}

/** Runs in the window until the last book is done. Gives the seconds in all, and those spent converting. */
async function watchBatch() {
  const spent = { all: 0, converting: 0 }
  for (let last = performance.now(); !document.querySelector('.task-card:last-child[data-status=success]');) {
    await new Promise((resolve) => setTimeout(resolve, 20))
    const step = (performance.now() - last) / 1000
    last = performance.now()
    spent.all += step
    if (document.querySelector('[data-status=converting]')) spent.converting += step
  }
  Object.assign(window, { spent })
}

/** Runs in the window. Gives the frames a second. */
async function scrollThrough(list: Element) {
  const start = performance.now()
  let frames = 0
  for (let top = 0; top < list.scrollHeight; top += 100, frames++) {
    list.scrollTop = top
    await new Promise(requestAnimationFrame)
  }
  return (frames * 1000) / (performance.now() - start)
}

export default async function () {
  const program = await startProgram({ networkEnabled: false })
  try {
    const { page } = program
    await press(program, 'Batch Convert')
    await addFolder(program, await folderOf(program, BOOKS))
    await press(program, 'Convert')
    await page.evaluate(`void (${watchBatch})()`)
    await memoryAfter(program, 5)
    await memoryAfter(program, BOOKS)
    const spent = (await (await page.waitForFunction('window.spent')).jsonValue()) as Record<string, number>
    report('a book of ten pages, in all', spent.all / BOOKS)
    report('of that, publishing and waiting', (spent.all - spent.converting) / BOOKS)

    await press(program, 'Delete All')
    await press(program, 'Yes')
    const many = await folderOf(program, CARDS)
    const start = performance.now()
    await addFolder(program, many)
    await cardsAre(program, Array<string>(CARDS).fill('prepare'), 0)
    report(`reading ${CARDS} PDFs`, (performance.now() - start) / 1000)
    console.log(
      `  scrolling through them: ${(await page.$eval('.cards', scrollThrough)).toFixed(0)} frames a second`
    )
  } finally {
    await program.stop()
  }
}
