import { mkdirSync, symlinkSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { getUploadFileList } from './getUploadFileList.ts'

const root = useScratchFolders()

test('a folder lists the files of all its levels once, also when a link leads back', async () => {
  const books = path.join(root, 'books')
  mkdirSync(path.join(books, 'old'), { recursive: true })
  writeFileSync(path.join(books, 'a.pdf'), '')
  writeFileSync(path.join(books, 'old', 'b.pdf'), '')
  symlinkSync(books, path.join(books, 'old', 'all'))
  const files = await getUploadFileList(books)
  expect(files.map((file) => path.relative(books, file)).sort()).toEqual(['a.pdf', path.join('old', 'b.pdf')])
  expect(await getUploadFileList(path.join(books, 'a.pdf'))).toEqual([])
})
