import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterAll, expect, it } from 'vitest'
import { unzip, zipFolder } from './zip'

const root = mkdtempSync(path.join(os.tmpdir(), 'zip-test-'))
afterAll(() => rmSync(root, { recursive: true, force: true }))

const folder = (name: string) => {
  const place = path.join(root, name)
  mkdirSync(place, { recursive: true })
  return place
}

it('brings a folder back as it was, without an enclosing folder', async () => {
  const source = folder('source/files/pläne')
  writeFileSync(path.join(source, '1.jpg'), 'picture')
  writeFileSync(path.join(root, 'source/index.html'), 'page')
  folder('source/files/empty')
  await zipFolder(path.join(root, 'source'), path.join(root, 'book.zip'))
  const target = folder('target')
  await unzip(path.join(root, 'book.zip'), target)
  expect(readdirSync(target, { recursive: true }).sort()).toEqual(
    readdirSync(path.join(root, 'source'), { recursive: true }).sort()
  )
  expect(readFileSync(path.join(target, 'files/pläne/1.jpg'), 'utf8')).toBe('picture')
})

it('ends the packing with what the caller throws', async () => {
  const failing = zipFolder(path.join(root, 'source'), path.join(root, 'stopped.zip'), () => {
    throw new Error('cancel')
  })
  await expect(failing).rejects.toThrow('cancel')
})

it('refuses an archive that would write outside the folder', async () => {
  const archive = path.join(root, 'evil.zip')
  const packed = path.join(root, 'book.zip')
  // The same length, so that the archive stays well-formed.
  const bytes = readFileSync(packed, 'latin1').replaceAll('index.html', '../ab.html')
  writeFileSync(archive, bytes, 'latin1')
  await expect(unzip(archive, folder('inner'))).rejects.toThrow('../ab.html')
  expect(readdirSync(root)).not.toContain('ab.html')
})
