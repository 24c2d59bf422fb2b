import { existsSync, readdirSync, symlinkSync } from 'node:fs'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { readFiles, writeFiles } from '../testing/bookFolder.ts'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { remove } from './remove.ts'

const disk = vi.hoisted(() => ({ protected: '', vanishing: '' }))
vi.mock('node:fs/promises', async (original) => {
  const fs = await original<typeof import('node:fs/promises')>()
  return {
    ...fs,
    readdir: async (place: string) => {
      if (place === disk.vanishing) await fs.rm(place, { recursive: true })
      return fs.readdir(place)
    },
    unlink: async (place: string) => {
      if (place !== disk.protected) return fs.unlink(place)
      throw Object.assign(new Error('operation not permitted'), { code: 'EPERM' })
    }
  }
})

const root = useScratchFolders()

test("another user's link, which can't be removed, costs nothing of what it leads to", async () => {
  const [own, folder] = ['own', 'folder'].map((name) => path.join(root, name))
  writeFiles(own, { 'photo.jpg': 'mine', 'sub/photo.jpg': 'mine' })
  writeFiles(folder, { 'a/b.txt': 'old' })
  disk.protected = path.join(folder, 'link')
  symlinkSync(own, disk.protected)
  await expect(remove(folder)).rejects.toThrow('not permitted')
  expect(readdirSync(folder)).toEqual(['link'])
  expect(readFiles(own)).toEqual({ 'photo.jpg': 'mine', 'sub/photo.jpg': 'mine' })
  disk.protected = ''
  await remove(folder)
  expect(existsSync(folder)).toBe(false)
  await remove(folder)
})

test('a folder that somebody else removes at the same time is no failure', async () => {
  const folder = path.join(root, 'shared')
  writeFiles(folder, { 'a/b.txt': 'old', 'c.txt': 'old' })
  disk.vanishing = path.join(folder, 'a')
  await remove(folder)
  expect(existsSync(folder)).toBe(false)
})
