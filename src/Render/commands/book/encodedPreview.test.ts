// @vitest-environment happy-dom
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { afterAll, expect, test, vi } from 'vitest'
import '@render/testing/host.ts'
import { store } from '@render/store/index.ts'
import { dealPagesArr, toBase64Js } from './encodedPreview.ts'

const root = mkdtempSync(path.join(os.tmpdir(), 'preview-'))
afterAll(() => rmSync(root, { recursive: true }))

test('three pages from the first protected one are encoded beside their pictures', async () => {
  renderResourcePath.TEMP_PATH = root
  const book = renderResourcePath.PROJECT_DIR
  mkdirSync(book, { recursive: true })
  const names = ['a.jpg', 'lost.jpg', 'B.PNG', 'c.bmp', 'd.jpg']
  for (const name of names.filter((name) => name !== 'lost.jpg')) {
    writeFileSync(path.join(book, name), Uint8Array.of(0xff, 0xd8, 0xff, 0x00))
  }
  store.Main.leafcast_pages = names.map((name) => ({ l: name, t: name }))
  const failed = vi.spyOn(console, 'error').mockImplementation(() => {})

  await toBase64Js(2, '0123456789abcdef')
  expect(failed).toHaveBeenCalledOnce()
  expect(readFileSync(path.join(book, 'B.js'), 'utf8')).toBe(
    'var thumb3 = "e7C/WQ=="\nvar page3 = "e7C/WQ=="'
  )
  expect(['a.js', 'c.js', 'd.js'].filter((name) => existsSync(path.join(book, name)))).toEqual([])

  const pages = dealPagesArr(2)
  expect(pages.map(({ l }) => l)).toEqual(['a.jpg', 'lost.js', 'B.js', 'c.bmp', 'd.jpg'])
  expect(pages[2]).toMatchObject({ lS: '.PNG', tS: '.PNG' })
})

test('pages that share a picture all stand in its script', async () => {
  store.Main.leafcast_pages = [1, 2].map(() => ({ l: 'blank.jpg', t: 'none' }))
  renderResourcePath.TEMP_PATH = root
  const book = renderResourcePath.PROJECT_DIR
  mkdirSync(book, { recursive: true })
  writeFileSync(path.join(book, 'blank.jpg'), 'picture')
  await toBase64Js(1, 'key')
  expect(readFileSync(path.join(book, 'blank.js'), 'utf8')).toMatch(/^var page1 = ".+"\nvar page2 = ".+"$/)
})
