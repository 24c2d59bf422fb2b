import { statSync } from 'node:fs'
import { expect, test } from 'vitest'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { FOLDER_PATH, systemFolders, useOwnTempFolder } from './index.ts'

useScratchFolders()

test('users of one machine keep their working folders apart', () => {
  const shared = FOLDER_PATH().T_BASE_PATH
  const me = process.getuid!()
  useOwnTempFolder(me)
  useOwnTempFolder(me)
  expect(FOLDER_PATH().T_BASE_PATH).toBe(shared)
  expect(statSync(shared).mode & 0o777).toBe(0o700)
  useOwnTempFolder(me + 1)
  expect(FOLDER_PATH().T_BASE_PATH.startsWith(systemFolders().getPath('home'))).toBe(true)
})
