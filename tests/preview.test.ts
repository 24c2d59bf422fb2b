import { mkdtemp, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { importPdf, press, writePdf } from './harness/importPdf.ts'
import { startProgram, type Program } from './harness/program.ts'
import { until } from './harness/until.ts'

/** The book on the stage, once it fits what the test expects of it. */
const bookWhere = (
  { page }: Program,
  what: string,
  fits: (book: { phone: boolean; mode: string }) => boolean
) =>
  until(what, async () => {
    const frame = await (await page.$('#centerIframe'))?.contentFrame()
    const book = await frame
      ?.evaluate(() => {
        const { viewer } = window as unknown as {
          viewer?: { isPhone: boolean; settings: { text(key: string): string } }
        }
        return viewer && { phone: viewer.isPhone, mode: viewer.settings.text('ZideStyle') }
      })
      .catch(() => undefined)
    return book && fits(book) && frame
  })

test('the preview shows the working book in every form and mode, and never an older one', async () => {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'preview-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  const pdf = path.join(folder, 'garden.pdf')
  await writePdf(pdf, ['Roses', 'Lilies', 'Tulips'])
  const program = await startProgram()
  onTestFinished(() => program.stop())
  const { page, desktop } = program
  await importPdf(program, pdf)
  await bookWhere(program, 'the book as on a computer', ({ phone }) => !phone)

  await press(program, 'Slide Mode')
  await bookWhere(program, 'slide mode', ({ mode }) => mode === 'Slide')
  await press(program, 'Phone')
  const onPhone = await bookWhere(program, 'the phone', ({ phone, mode }) => phone && mode === 'Slide')
  expect(onPhone.url()).toMatch(/\?phone=true&maxwidthtosmallmode=0&maxheighttosmallmode=0$/)
  // As wide as a real phone's page, though it is drawn smaller.
  expect(await onPhone.evaluate(() => innerWidth)).toBeGreaterThan(370)
  await press(program, 'Zide Mode')
  await bookWhere(program, 'flip mode on the phone', ({ phone, mode }) => phone && mode === 'Zide')
  await press(program, 'Computer')
  await bookWhere(program, 'flip mode on the computer', ({ phone, mode }) => !phone && mode === 'Zide')

  // What a phone opens is the same book.
  await press(program, 'Preview')
  const address = await page.waitForSelector('[role=dialog] a[href^="http"]')
  const { port } = new URL(await address!.evaluate((link) => (link as HTMLAnchorElement).href))
  expect(await (await fetch(`http://127.0.0.1:${port}`)).text()).toContain('javascript/config.js')
  await press(program, 'open')
  await until('the browser', async () => (await desktop.opened()).some((line) => line.includes(`:${port}`)))
})
