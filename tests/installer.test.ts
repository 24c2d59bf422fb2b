import { once } from 'node:events'
import { existsSync, mkdtempSync, writeFileSync } from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import path from 'node:path'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { UPDATE_KEY_SETTING } from '@share/online/addresses.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { INSTALLER, newMaker, packageOf, SCRIPT } from './harness/release.ts'
import { getStoreData, setStoreData } from '../src/Main/storeModule/index.ts'
import { testChannels } from '../src/Main/testing/channels.ts'
import { useScratchFolders } from '../src/Main/testing/systemFolders.ts'
import { addUpdateListener } from '../src/Main/updateModule/index.ts'

vi.mock('node:timers/promises', () => ({ setTimeout: async () => {} }))

const root = useScratchFolders()
const told: unknown[] = []
const { channels, ask } = testChannels()
addUpdateListener(channels, { send: async (_channel, payload) => told.push(payload) > 0 })
afterEach(() => void vi.unstubAllEnvs())

const maker = newMaker()
const SIGNED = { [INSTALLER]: SCRIPT, [`${INSTALLER}.sig`]: maker.signature }

test.each([
  { why: 'not signed', files: { [INSTALLER]: SCRIPT } },
  { why: "not the maker's", files: { ...SIGNED, [INSTALLER]: `${SCRIPT} ` } },
  { why: "not the maker's", key: newMaker().key },
  { why: 'without FOLIONIX_UPDATE_KEY', key: '' },
  { why: 'holds no Folionix_1_x64.exe', exeName: 'Folionix_1_x64.exe' },
  { why: 'leaves', exeName: 'Folionix_/../../other_x64.exe' },
  { why: 'Compressing Install Error: ', cut: 40 }
])('no installer is started: $why', async ({ why, files = SIGNED, key = maker.key, exeName, cut }) => {
  const folder = mkdtempSync(path.join(root, 'package-'))
  const saveProPath = path.join(folder, 'Folionix.zip')
  writeFileSync(saveProPath, (await packageOf(files)).subarray(0, cut))
  setStoreData(SettingsStoreTypes.DOWNLOAD_NOW, { saveProPath, exeName: exeName ?? INSTALLER })
  vi.stubEnv(UPDATE_KEY_SETTING, key)
  expect(await ask('INSTALL_NOW')).toMatchObject({ status: -1, msg: expect.stringContaining(why) })
  expect(existsSync(path.join(folder, 'installed'))).toBe(false)
})

test('the window hears only of the newest download', async () => {
  const server = createServer().listen(0, '127.0.0.1')
  onTestFinished(() => server.close().closeAllConnections())
  await once(server, 'listening')
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
  const record = { saveProPath: path.join(root, 'new.zip'), url, state: 0, exeName: INSTALLER }
  setStoreData(SettingsStoreTypes.DOWNLOAD_NOW, record)
  const start = async (): Promise<ServerResponse> => {
    const [[, response]] = await Promise.all([once(server, 'request'), ask('DOWNLOAD_NEWVERSION', record)])
    return response
  }

  const [older, newer] = [await start(), await start()]
  older.destroy()
  newer.end('package')
  await vi.waitUntil(() => told.length > 1, { timeout: 60_000 })
  await ask('CANCEL_DOWNLOAD')
  expect(told).toEqual([100, { status: 'completed', path: root }])
  expect(getStoreData(SettingsStoreTypes.DOWNLOAD_NOW)).toEqual({ ...record, state: 1 })
})
