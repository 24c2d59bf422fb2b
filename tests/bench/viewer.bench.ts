/** Reads a book of 1000 pages in a browser without a graphics card: what the slowest reader sees. */
import { mkdtemp, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Browser, Page } from 'puppeteer-core'
import { openBook, openBrowser } from '../viewer/reader.ts'
import { writeTestBook } from '../viewer/testBook.ts'
import { overSlowLine } from './slowLine.ts'

const TURNS = 20

export default async function () {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'viewer-bench-'))
  const browser = await openBrowser()
  try {
    const small = await openFrom(browser, path.join(folder, 'small'), 10)
    const large = await openFrom(browser, path.join(folder, 'large'), 1000)
    console.log(`  first page: ${small.firstPage} ms with 10 pages, ${large.firstPage} ms with 1000`)

    const before = await memory(large.page)
    const { frames, script } = await leaf(large.page)
    console.log(
      `  turning: ${frames} frames a second, ${script} ms of script a frame (a laptop's share: 4 ms)`
    )
    console.log(`  memory: ${before} MB at the start, ${await memory(large.page)} MB after ${TURNS} turns`)
    await overSlowLine(browser, path.join(folder, 'slow'))
  } finally {
    await browser.close()
    await rm(folder, { recursive: true, force: true })
  }
}

async function openFrom(browser: Browser, folder: string, pageCount: number) {
  await writeTestBook(folder, { pageCount, pageHeight: 3000 })
  const page = await openBook(browser, `${pathToFileURL(folder)}/index.html`)
  const firstPage = await page.evaluate(() => performance.getEntriesByName('first pages')[0].startTime)
  return { page, firstPage: Math.round(firstPage) }
}

/** Turns page after page and watches the browser's frames. */
async function leaf(page: Page) {
  const { times, work } = await page.evaluate(async (turns) => {
    const times: number[] = []
    const work: number[] = []
    const request = window.requestAnimationFrame.bind(window)
    window.requestAnimationFrame = (draw) =>
      request((now) => {
        const start = performance.now()
        draw(now)
        work.push(performance.now() - start)
        times.push(start)
      })
    const { turner } = window.viewer!
    for (let turn = 0; turn < turns; turn++) {
      turner.turn(1)
      await turner.settled.next()
      await new Promise((resolve) => setTimeout(resolve, 400))
    }
    return { times, work }
  }, TURNS)
  // Pauses between two turns are no slow frames.
  const gaps = times.slice(1).flatMap((time, i) => (time - times[i] < 300 ? [time - times[i]] : []))
  return { frames: Math.round(1000 / median(gaps)), script: median(work).toFixed(1) }
}

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]

async function memory(page: Page) {
  const session = await page.createCDPSession()
  await session.send('HeapProfiler.collectGarbage')
  const { JSHeapUsedSize } = await page.metrics()
  const canvases = await page.evaluate(() => window.viewer!.surfaces.memory)
  return Math.round((JSHeapUsedSize! + canvases) / 1e6)
}
