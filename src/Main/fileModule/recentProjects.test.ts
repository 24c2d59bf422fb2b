import { mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { STATIC_FILE } from '../filePath/index.ts'
import { testChannels } from '../testing/channels.ts'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { addToolbarListener } from './addToolbarListener.ts'

useScratchFolders()
const { channels, ask } = testChannels()
addToolbarListener(channels, '7.5.9')

const stored = () => JSON.parse(readFileSync(STATIC_FILE().RPRO_JSON, 'utf8')).list

test('the latest project comes first, once, and the fifty-first falls off', async () => {
  expect(await ask('READ_RECENT_PROJECT_LIST')).toMatchObject({ status: -1, msg: 'Not recent project data' })
  expect(await ask('DELETE_RECENT_PROJECT_LIST', 'all')).toMatchObject({ msg: 'fail to delete recent list' })
  for (const name of ['A', 'B', 'A']) await ask('SAVE_RECENT_PROJECT', name)
  expect(await ask('READ_RECENT_PROJECT_LIST')).toEqual({ data: { list: ['A', 'B'] }, status: 1, msg: '' })
  for (let number = 1; number < 50; number++) await ask('SAVE_RECENT_PROJECT', `${number}`)
  expect(stored()).toHaveLength(50)
  expect(stored().slice(-2)).toEqual(['1', 'A'])
})

test('deleting an unknown entry leaves the file alone', async () => {
  const before = statSync(STATIC_FILE().RPRO_JSON).ino
  expect(await ask('DELETE_RECENT_PROJECT_LIST', 'a')).toMatchObject({ status: 1 })
  expect(statSync(STATIC_FILE().RPRO_JSON).ino).toBe(before)
  await ask('DELETE_RECENT_PROJECT_LIST', 'A')
  expect(stored()).not.toContain('A')
  await ask('DELETE_RECENT_PROJECT_LIST', 'all')
  expect(stored()).toEqual([])
})

test('a damaged list is an error to read and starts anew with the next project', async () => {
  mkdirSync(path.dirname(STATIC_FILE().RPRO_JSON), { recursive: true })
  writeFileSync(STATIC_FILE().RPRO_JSON, '{"list":')
  expect(await ask('READ_RECENT_PROJECT_LIST')).toMatchObject({ msg: 'Fail to get recent project List' })
  await ask('SAVE_RECENT_PROJECT', 'A')
  expect(stored()).toEqual(['A'])
  expect(readFileSync(`${STATIC_FILE().RPRO_JSON}.damaged`, 'utf8')).toBe('{"list":')
})
