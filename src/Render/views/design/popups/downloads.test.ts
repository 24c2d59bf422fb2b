// @vitest-environment happy-dom
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { beforeEach, expect, test } from 'vitest'
import { answers, succeed } from '@render/testing/host.ts'
import { store } from '@render/store/index.ts'
import { replaceBookPdf, sizeText } from './downloads.ts'

let folder: string
const at = (name: string) => path.join(folder, name)
const bookFiles = () =>
  Object.fromEntries(
    readdirSync(at('book/files')).map((name) => [name, readFileSync(at(`book/files/${name}`), 'utf8')])
  )

beforeEach(() => {
  folder = mkdtempSync(path.join(os.tmpdir(), 'downloads-'))
  mkdirSync(at('book/files'), { recursive: true })
  for (const name of ['book/files/a.pdf', 'b.pdf', 'private.pdf']) writeFileSync(at(name), name)
  renderResourcePath.projectDir = at('book')
  answers.set('UNDATE_CONFIG', succeed(''))
  return () => rmSync(folder, { recursive: true })
})

test.each([
  ['another PDF', 'files/a.pdf', 'b.pdf', './files/b.pdf', { 'b.pdf': 'b.pdf' }],
  [
    'the current file itself',
    'files/a.pdf',
    'book/files/a.pdf',
    './files/a.pdf',
    { 'a.pdf': 'book/files/a.pdf' }
  ],
  ['a file that has gone', 'files/a.pdf', 'gone/a.pdf', 'files/a.pdf', { 'a.pdf': 'book/files/a.pdf' }],
  [
    'one for a PDF outside the book',
    '../private.pdf',
    'b.pdf',
    './files/b.pdf',
    { 'a.pdf': 'book/files/a.pdf', 'b.pdf': 'b.pdf' }
  ]
])('choosing %s never leaves the book without its PDF', async (_what, before, chosen, after, files) => {
  store.Main.otherBookConfigs.mainPDF = before
  await replaceBookPdf(at(chosen)).catch((error) => expect(error.message).toContain('ENOENT'))
  expect(store.Main.otherBookConfigs.mainPDF).toBe(after)
  expect(bookFiles()).toEqual(files)
  expect(readFileSync(at('private.pdf'), 'utf8')).toBe('private.pdf')
})

test('sizes change their unit above a megabyte', () => {
  expect([1048576, 1048577].map(sizeText)).toEqual(['1024.0K', '1.0M'])
})
