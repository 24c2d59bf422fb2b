/** The page panel and its operations with a book of 1000 pages. */
import path from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { importPdf, writePdf } from '../harness/importPdf.ts'
import { openPagePanel } from '../harness/pagePanel.ts'
import { startProgram } from '../harness/program.ts'
import { report } from './measure.ts'

export default async function () {
  const program = await startProgram()
  try {
    const { page } = program
    const [long, short] = ['long.pdf', 'short.pdf'].map((name) => path.join(program.home, name))
    await writePdf(
      long,
      Array.from({ length: 1000 }, (_, index) => `Page ${index + 1}`)
    )
    await writePdf(short, ['New'])
    await importPdf(program, long)
    await page.waitForSelector('#centerIframe.shown', { timeout: 0 })

    /** Seconds from a click until the awaited element has been painted; with `since`, from when that appears. */
    const time = async (control: string, awaited: string, since = 'body') => {
      await sleep(3000)
      return page.$eval(
        control,
        async (element, awaited, since) => {
          const painted = async (selector: string) => {
            while (!document.querySelector(selector)) await new Promise(requestAnimationFrame)
            return performance.now()
          }
          const start = painted(since)
          ;(element as HTMLElement).click()
          return ((await painted(awaited)) - (await start)) / 1000
        },
        awaited,
        since
      )
    }
    report(
      'the panel opens',
      await time('.primary-sider ul:last-child li:last-child button', '.page-list img')
    )
    report('a move', await time('[aria-label="Move Down"]', '#book-page-1[aria-selected=true]'))
    report('a deletion', await time('[aria-label=Delete]', '[aria-setsize="999"]'))

    const panel = await openPagePanel(program)
    await panel.choose('Add New Page', short)
    await panel.inDialog('First Page')
    const converted = '.page-panel [role=progressbar][aria-valuenow="100"]'
    report(
      'an insertion, after its conversion',
      await time('.page-panel footer .primary', '[aria-setsize="1000"]', converted)
    )

    await sleep(3000)
    const frames = await page.$eval('.page-list', async (list) => {
      const end = performance.now() + 3000
      let count = 0
      for (; performance.now() < end; count++) {
        list.scrollTop += 60
        await new Promise(requestAnimationFrame)
      }
      return count / 3
    })
    console.log(`  scrolling: ${frames.toFixed(0)} frames a second`)
  } finally {
    await program.stop()
  }
}
