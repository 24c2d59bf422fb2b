import { expect, test } from 'vitest'
import { getPathFilename, getPathSuffix, myBasename } from './pathNames.ts'

test.each([
  ['C:\\books\\a.pdf', 'a.pdf'],
  ['/tmp/out/', ''],
  [undefined, '']
])('the last component of %s is "%s"', (path, name) => {
  expect(myBasename(path)).toBe(name)
})

test.each([
  ['C:\\Books\\Photo.JPG', 'jpg'],
  ['a/b.png?x=1', 'png'],
  ['archive.tar.gz', 'gz'],
  ['README', ''],
  ['a.b/c', ''],
  ['', '']
])('the extension of "%s" is "%s"', (filePath, suffix) => {
  expect(getPathSuffix(filePath)).toBe(suffix)
})

test.each([
  ['D:\\Work\\My.Book.vdpk', 'My.Book.vdpk', 'My.Book'],
  ['C:\\Books\\Report Nr. 3 2026.PDF', 'Report Nr. 3 2026.PDF', 'Report Nr. 3 2026'],
  ['/books/Prices 2026.1', 'Prices 2026.1', 'Prices 2026.1'],
  ['', '', '']
])('the name of "%s" is "%s", or "%s" without its extension', (filePath, name, bare) => {
  expect(getPathFilename(filePath)).toBe(name)
  expect(getPathFilename(filePath, false)).toBe(bare)
})
