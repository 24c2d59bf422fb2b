import { mkdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import { useScratchFolders } from '../testing/systemFolders'
import { FOLDER_PATH, systemFolders, useOwnTempFolder } from '.'

useScratchFolders()

test("another user's working folder is left alone", () => {
  const shared = FOLDER_PATH().T_BASE_PATH
  const me = process.getuid!()
  useOwnTempFolder(me + 1)
  expect(FOLDER_PATH().T_BASE_PATH).toBe(shared)
  mkdirSync(shared, { recursive: true })
  useOwnTempFolder(me)
  expect(FOLDER_PATH().T_BASE_PATH).toBe(shared)
  useOwnTempFolder(me + 1)
  expect(FOLDER_PATH().T_BASE_PATH.startsWith(systemFolders().getPath('home'))).toBe(true)
})
