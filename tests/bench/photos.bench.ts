/** A book of photos, as its readers get it: on a phone with a slow line, and with all thumbnails in view. */
import path from 'node:path'
import { publishHtml } from '../harness/publishHtml.ts'
import { startProgram, type Program } from '../harness/program.ts'
import { until } from '../harness/until.ts'
import { press } from '../harness/user.ts'
import { openBook, openBrowser } from '../viewer/reader.ts'
import { serveBook } from '../viewer/serveBook.ts'
import { writePhotos } from './largePdf.ts'
import { report } from './measure.ts'
import { openOverSlowLine } from './slowLine.ts'

const PHOTOS = 90

export default async function () {
  const program = await startProgram()
  const browser = await openBrowser()
  try {
    await importPhotos(program, await writePhotos(program.home, PHOTOS))
    const folder = path.join(program.home, 'published')
    await publishHtml(program, folder)
    const server = await serveBook(folder)
    const { rough } = await openOverSlowLine(browser, server.address)
    report('slow line, the first photo (goal: 3 s)', rough)

    const page = await openBook(browser, server.address)
    await page.click('[data-text=btnThumb]')
    const { frames, bytes } = await page.$eval('.fx-thumbnail-grid', async ({ parentElement: list }) => {
      const end = performance.now() + 3000
      let frames = 0
      for (; performance.now() < end; frames++) {
        list!.scrollTop += 60
        await new Promise(requestAnimationFrame)
      }
      const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
      const thumbnails = files.filter(({ name }) => name.includes('/thumb/'))
      return { frames, bytes: thumbnails.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0) }
    })
    console.log(`  thumbnails: ${Math.round(frames / 3)} frames a second, ${(bytes / 1e6).toFixed(1)} MB`)
    server.close()
  } finally {
    await browser.close()
    await program.stop()
  }
}

async function importPhotos(program: Program, photos: string[]) {
  const { page, desktop } = program
  await page.locator('main ::-p-text(Import PDF)').click()
  await until('the tab for pictures', async () => {
    await press(program, 'Import Image')
    return page.$('[aria-label="Import Image"][aria-pressed=true]')
  })
  await desktop.answer(...photos)
  await press(program, 'Browse')
  await page.waitForSelector('figure')
  await press(program, 'Import')
  await page.waitForSelector('#centerIframe.shown', { timeout: 0 })
}
