import { statSync } from 'node:fs'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { FOLDER_PATH, systemFolders, useOwnTempFolder } from './index.ts'

const me = process.getuid!()
const [neighbour, victim] = [me + 1, me + 2]

/** Only root could make folders that belong to others. */
vi.mock('node:fs', async (original) => {
  const fs = await original<typeof import('node:fs')>()
  const statSync = (place: string) => {
    const found = fs.statSync(place)
    return place.includes(`folionix-${neighbour}`) ? { mode: found.mode, uid: neighbour } : found
  }
  return { ...fs, statSync }
})

useScratchFolders()

test('users of one machine keep their working folders apart, outside their homes', () => {
  const [shared, temp] = [FOLDER_PATH().T_BASE_PATH, FOLDER_PATH().TEMP_PATH]
  for (let start = 0; start < 2; start++) {
    useOwnTempFolder(me)
    expect(FOLDER_PATH().T_BASE_PATH).toBe(shared)
  }
  expect(statSync(shared).mode & 0o777).toBe(0o700)

  for (let start = 0; start < 2; start++) {
    useOwnTempFolder(neighbour)
    expect(FOLDER_PATH().TEMP_PATH).toBe(path.join(temp, `folionix-${neighbour}`))
    expect(statSync(FOLDER_PATH().TEMP_PATH).mode & 0o777).toBe(0o700)
  }

  // Somebody else has made the folder that would be this user's.
  systemFolders().setPath('temp', temp)
  useOwnTempFolder(victim)
  expect(FOLDER_PATH().T_BASE_PATH.startsWith(systemFolders().getPath('home'))).toBe(true)
})
