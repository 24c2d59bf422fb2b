import { mkdirSync, symlinkSync } from 'node:fs'
import path from 'node:path'
import { beforeAll, expect, test } from 'vitest'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { isBehindLink, placeInside } from './placeInside.ts'

const root = useScratchFolders()

const book = path.resolve('/books/a')

test.each(['files/1.jpg', './files/1.jpg', 'files/../1.jpg', '..hidden/1.jpg'])(
  '%s lies in the book',
  (name) => {
    expect(placeInside(book, name)).toBe(path.join(book, name))
  }
)

test.each(['../b/1.jpg', 'files/../../b', '/etc/passwd', '/books/a/1.jpg', '..', '.', '', 'files/\0.jpg'])(
  '"%s" does not',
  (name) => {
    expect(placeInside(book, name)).toBeUndefined()
  }
)

const linked = path.join(root, 'book')

beforeAll(() => {
  for (const place of ['files/page', '..hidden', '../Pictures'])
    mkdirSync(path.join(linked, place), { recursive: true })
  symlinkSync('files', path.join(linked, 'inner'))
  symlinkSync('../../Pictures', path.join(linked, 'files/photos'))
  symlinkSync('..', path.join(linked, 'up'))
})

test.each([
  ['files/page/new/1.jpg', false],
  ['..hidden/1.jpg', false],
  ['inner/1.jpg', true],
  ['files/photos/1.jpg', true],
  ['files/photos/new/1.jpg', true],
  ['up/1.jpg', true],
  // A link itself is replaced, not what it leads to.
  ['up', false]
])('%s of a folder with links lies behind one: %s', async (name, isBehind) => {
  expect(await isBehindLink(linked, name)).toBe(isBehind)
})
