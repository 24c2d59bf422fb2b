import { createWriteStream } from 'node:fs'
import { mkdtemp, readdir, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { finished } from 'node:stream/promises'
import PDFDocument from 'pdfkit'
import { beforeAll, expect, onTestFinished, test } from 'vitest'
import { startProgram, type Program } from './harness/program.ts'

const PAGES = 3
let pdf: string

beforeAll(async () => {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'import-'))
  pdf = path.join(folder, 'Our garden.pdf')
  const doc = new PDFDocument({ size: 'A4', autoFirstPage: false })
  const written = finished(doc.pipe(createWriteStream(pdf)))
  for (let page = 1; page <= PAGES; page++) doc.addPage().text(`Roses of page ${page}`)
  doc.end()
  await written
  return () => rm(folder, { recursive: true, force: true })
})

const press = ({ page }: Program, name: string) =>
  page.locator(`::-p-aria([name="${name}"][role="button"])`).click()

test('a PDF chosen on the home page opens as a book in the workspace', async () => {
  const program = await startProgram()
  onTestFinished(() => program.stop())
  const { page, desktop, home } = program

  await page.locator('main ::-p-text(Import PDF)').click()
  await desktop.answer(pdf)
  await press(program, 'Browse')
  await page.waitForFunction(
    (file) => document.querySelector<HTMLInputElement>('#file input')?.value === file,
    {},
    pdf
  )
  await press(program, 'Import')

  const book = await program.preview()
  await book.waitForFunction(
    (place) => [...document.querySelectorAll('input')].some(({ value }) => value === place),
    {},
    `1/${PAGES}`
  )
  expect(page.url()).toContain('#/edit-book')
  // Nothing but the book and the log is left of the conversion.
  const [scratchRoot] = (await readdir(path.join(home, 'tmp'))).filter((name) => name.startsWith('com.'))
  expect((await readdir(path.join(home, 'tmp', scratchRoot))).sort()).toEqual(['log', 'project'])
})
