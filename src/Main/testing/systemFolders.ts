import { mkdtempSync, mkdirSync, rmSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterAll } from 'vitest'
import type { SystemFolderName } from '../../shell/index.ts'
import { useSystemFolders } from '../filePath/index.ts'

/** Gives a test file system folders of its own below one scratch folder, which is returned and removed at the end. */
export function useScratchFolders() {
  const root = mkdtempSync(path.join(os.tmpdir(), 'main-test-'))
  const moved = new Map<SystemFolderName, string>()
  useSystemFolders({
    getPath: (name) => {
      const dir = moved.get(name) ?? path.join(root, name)
      mkdirSync(dir, { recursive: true })
      return dir
    },
    setPath: (name, dir) => void moved.set(name, dir)
  })
  afterAll(() => rmSync(root, { recursive: true, force: true }))
  return root
}
