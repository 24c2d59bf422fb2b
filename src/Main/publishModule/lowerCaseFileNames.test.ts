import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { afterAll, expect, it } from 'vitest'
import { lowerCaseFileNames } from './lowerCaseFileNames.ts'

const root = mkdtempSync(path.join(os.tmpdir(), 'lower-case-test-'))
afterAll(() => rmSync(root, { recursive: true, force: true }))

it('renames the files and every mention of them, longer names first, but not what readers see', async () => {
  mkdirSync(path.join(root, 'files'))
  const names = ['Logo.PNG', 'BigLogo.PNG', 'Plan (1).pdf', 'plain.jpg']
  for (const name of names) writeFileSync(path.join(root, 'files', name), name)
  writeFileSync(path.join(root, 'MyBook.html'), names.join(' '))
  const book = new BookConfigProto()
  book.downloadconfig.attachments = [{ file: 'files/Plan (1).pdf', name: 'Plan (1).pdf', size: 1 }]
  Object.assign(book.bookConfig, { appLogoIcon: 'files/BigLogo.PNG', mainPDF: 'files/Plan (1).pdf' })

  const { book: lowered, nameOf } = await lowerCaseFileNames(root, book)

  expect(readFileSync(path.join(root, 'mybook.html'), 'utf8')).toBe(
    'logo.PNG biglogo.PNG plan (1).pdf plain.jpg'
  )
  expect(readFileSync(path.join(root, 'files/biglogo.PNG'), 'utf8')).toBe('BigLogo.PNG')
  expect(lowered.bookConfig).toMatchObject({
    appLogoIcon: 'files/biglogo.PNG',
    mainPDF: 'files/plan (1).pdf'
  })
  expect(lowered.downloadconfig.attachments).toEqual([
    { file: 'files/plan (1).pdf', name: 'Plan (1).pdf', size: 1 }
  ])
  expect(nameOf('MyBook.html')).toBe('mybook.html')
})
