import { createWriteStream } from 'node:fs'
import { finished } from 'node:stream/promises'
import PDFDocument from 'pdfkit'
import type { Program } from './program.ts'
import { press } from './user.ts'

/** Writes a PDF with a line of text on each page. */
export async function writePdf(file: string, lines: string[]) {
  const doc = new PDFDocument({ size: 'A4', autoFirstPage: false })
  const written = finished(doc.pipe(createWriteStream(file)))
  for (const line of lines) doc.addPage().text(line)
  doc.end()
  await written
}

/** Takes a PDF in the import's dialog, and waits until it has been read. */
export async function choosePdf(program: Program, pdf: string) {
  const { page, desktop } = program
  await desktop.answer(pdf)
  await press(program, 'Browse')
  await page.waitForFunction(
    (file) => document.querySelector<HTMLInputElement>('#file input')?.value === file,
    {},
    pdf
  )
}

/** Goes from the home page to the workspace with a PDF. */
export async function importPdf(program: Program, pdf: string, beforeImport = async () => {}) {
  await program.page.locator('main ::-p-text(Import PDF)').click()
  await choosePdf(program, pdf)
  await beforeImport()
  await press(program, 'Import')
}
