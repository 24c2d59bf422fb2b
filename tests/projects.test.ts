import { createWriteStream, existsSync, readdirSync, rmSync } from 'node:fs'
import path from 'node:path'
import { finished } from 'node:stream/promises'
import PDFDocument from 'pdfkit'
import { afterEach, expect, test } from 'vitest'
import { startProgram, type Program, type StartOptions } from './harness/program.ts'

let program: Program
const start = async (options?: StartOptions) => (program = await startProgram(options))
afterEach(() => program.stop())

async function makePdf(file: string, pages: number) {
  const pdf = new PDFDocument({ autoFirstPage: false })
  const written = finished(pdf.pipe(createWriteStream(file)))
  for (let page = 1; page <= pages; page++) pdf.addPage().fontSize(60).text(`Page ${page}`)
  pdf.end()
  await written
}

/** Presses what has this name for screen readers, once it is there. */
const press = (name: string, role = 'button') =>
  program.page.locator(`::-p-aria([name="${name}"][role="${role}"])`).click()
const choose = async (menu: string, entry: string) => {
  await press(menu, 'menuitem')
  await press(entry, 'menuitem')
}
const shows = (text: string) =>
  program.page.waitForFunction((text) => document.body.innerText.includes(text), {}, text)
const showsPages = async (pages: number) => {
  const preview = await program.preview()
  await preview.waitForFunction(
    (end) => [...document.querySelectorAll('input')].some((input) => input.value.endsWith(end)),
    {},
    `/${pages}`
  )
}
const closeByFrame = () => program.page.close({ runBeforeUnload: true })

const openRecent = () => program.page.locator('[title$="Annual.vdpk"]').click()

const SAVE_QUESTION = 'Do you want to save changes of the current project before closing the program?'

test('a book is imported, saved, found again and opened; unsaved work is asked about', async () => {
  const { home, desktop } = await start()
  const pdf = path.join(home, 'report.pdf')
  await makePdf(pdf, 3)
  await desktop.answer(pdf)
  await press('Import PDF Or drag and drop the PDF here, size<1G, pages<1000')
  await press('Browse')
  await program.page.waitForFunction(
    (pdf) => [...document.querySelectorAll('input')].some((input) => input.value === pdf),
    {},
    pdf
  )
  await press('Import')
  await showsPages(3)

  await closeByFrame()
  await shows(SAVE_QUESTION)
  await press('Close')
  await choose('File', 'Exit')
  await shows(SAVE_QUESTION)
  await desktop.answer(path.join(home, 'Annual'))
  await press('Save')
  expect(await program.ended).toBe(0)
  expect(existsSync(path.join(home, 'Annual.vdpk'))).toBe(true)
  expect(readdirSync(path.join(home, 'tmp/com.brightmoss.newfolionix/project'))).toEqual([])

  await start({ home })
  await openRecent()
  await shows('-- annual.vdpk')
  await showsPages(3)
  rmSync(path.join(home, 'Annual.vdpk'))
  await choose('File', 'Return to Start Page')
  await openRecent()
  await shows('Project file does not exist!')
  await shows('No Projects')
  await closeByFrame()
  expect(await program.ended).toBe(0)
})
