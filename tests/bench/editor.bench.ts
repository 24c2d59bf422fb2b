/** Opens, works and saves a book of 500 pages in the multimedia editor, and makes a PDF of it. */
import { execFileSync } from 'node:child_process'
import path from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { importPdf, writePdf } from '../harness/importPdf.ts'
import { openPageEditor, publishPdf } from '../harness/pageEditor.ts'
import { startProgram } from '../harness/program.ts'
import { report, seconds } from './measure.ts'

const PAGES = 500
const MOVES = 120

type Editor = Awaited<ReturnType<typeof openPageEditor>>

export default async function () {
  const program = await startProgram({ edition: 'pro' })
  try {
    const source = path.join(program.home, 'long.pdf')
    await writePdf(
      source,
      Array.from({ length: PAGES }, (_, page) => `Page ${page} of a long book. `.repeat(120))
    )
    await importPdf(program, source)
    await program.page.waitForSelector('#centerIframe', { timeout: 0 })
    await program.preview()

    let editor: Editor | undefined
    const close = async () => {
      await editor?.closeByTitleBar()
      await editor?.closed()
    }
    report(
      `open ${PAGES} pages (goal: 2 s)`,
      await seconds(async () => (editor = await openPageEditor(program)), close)
    )
    await editor!.add('Table')
    console.log(`  dragging: ${await drag(editor!)} frames a second (goal: 60)`)
    const save = async () => {
      await editor!.press('Save')
      await editor!.frame.waitForSelector('::-p-text(Saved.)')
    }
    report('save (goal: 1 s)', await seconds(save, () => editor!.add('Shape', 'Ellipse')))
    await close()

    let largest = 0
    const start = performance.now()
    await publishPdf(program, async () => {
      await program.page.waitForSelector('.busy-view')
      while (await program.page.$('.busy-view')) {
        largest = Math.max(largest, largestProcess(program.home))
        await sleep(500)
      }
    })
    report('PDF, a page (goal: 0.3 s)', (performance.now() - start) / 1000 / PAGES)
    console.log(`  PDF, the largest process: ${largest} MB (goal: 1000)`)
  } finally {
    await program.stop()
  }
}

/** The browser answers each move of the pointer with a frame. */
async function drag({ frame, window: { mouse } }: Editor) {
  const { x, y } = (await (await frame.$('.selection'))!.boundingBox())!
  await mouse.move(x + 20, y + 20)
  await mouse.down()
  const start = performance.now()
  await mouse.move(x + 20, y + 20 + MOVES, { steps: MOVES })
  const time = (performance.now() - start) / 1000
  await mouse.up()
  return Math.round(MOVES / time)
}

/** In megabytes: of the program, and of the browsers that keep their profiles in its home. */
function largestProcess(home: string) {
  const lines = execFileSync('ps', ['axww', '-o', 'rss=,pid=,ppid=,args='], { encoding: 'utf8' }).split('\n')
  const isOurs = (line: string) => line.includes(home) || Number(line.trim().split(/ +/)[2]) === process.pid
  return Math.round(Math.max(...lines.filter(isOurs).map((line) => parseInt(line))) / 1024)
}
