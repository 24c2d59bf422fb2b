import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { toInstall } from './toInstall.ts'

const root = useScratchFolders()

test('an installer starts from a path with blanks', async () => {
  const folder = path.join(root, 'New version')
  mkdirSync(folder, { recursive: true })
  const installer = path.join(folder, 'set up.sh')
  writeFileSync(installer, '#!/bin/sh\ntouch "$(dirname "$0")/installed"\n', { mode: 0o755 })
  await toInstall(installer)
  await vi.waitUntil(() => existsSync(path.join(folder, 'installed')), { timeout: 60_000 })
  await expect(toInstall(path.join(folder, 'missing'))).rejects.toThrow('ENOENT')
})
