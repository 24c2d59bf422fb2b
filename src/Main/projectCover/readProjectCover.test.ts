import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { zipFolder } from '../utils/index.ts'
import { readProjectCover } from './readProjectCover.ts'

const root = useScratchFolders()

async function project(name: string, cover?: Buffer) {
  const book = path.join(root, name)
  mkdirSync(path.join(book, 'files/page'), { recursive: true })
  writeFileSync(path.join(book, 'files/page/1.jpg'), 'a page')
  if (cover) writeFileSync(path.join(book, 'files/shot.png'), cover)
  await zipFolder(book, `${book}.vdpk`)
  return `${book}.vdpk`
}

test.each([
  ['a picture', Buffer.from('cover'), 'data:image/png;base64,Y292ZXI='],
  ['a picture too large for a list', Buffer.alloc(2 * 1024 * 1024 + 1), ''],
  ['no picture', undefined, '']
])('a project with %s', async (name, picture, cover) => {
  expect(await readProjectCover(await project(name, picture))).toEqual({ cover, savedAt: expect.any(Number) })
})

test('a file that is no project has no cover to show', async () => {
  const file = path.join(root, 'text.vdpk')
  writeFileSync(file, 'text')
  await expect(readProjectCover(file)).rejects.toThrow()
})
