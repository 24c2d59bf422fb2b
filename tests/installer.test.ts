import { once } from 'node:events'
import { existsSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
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
addUpdateListener(channels, { send: async (_channel, ...payload) => told.push(...payload) > 0 })
afterEach(() => void vi.unstubAllEnvs())

const maker = newMaker()
type Files = Record<string, string | Buffer>

const SIGNED: Files = { [INSTALLER]: SCRIPT, [`${INSTALLER}.sig`]: maker.signature }

/** Installs from a package that lies beside a file of the user's. */
async function install(content: Buffer, key = maker.key, exeName = INSTALLER) {
  const folder = mkdtempSync(path.join(root, 'package-'))
  const saveProPath = path.join(folder, 'Folionix.zip')
  writeFileSync(saveProPath, content)
  writeFileSync(path.join(folder, 'thesis.txt'), 'mine')
  setStoreData(SettingsStoreTypes.DOWNLOAD_NOW, { saveProPath, exeName })
  vi.stubEnv(UPDATE_KEY_SETTING, key)
  const reply = await ask('INSTALL_NOW')
  expect(readFileSync(path.join(folder, 'thesis.txt'), 'utf8')).toBe('mine')
  return { reply, folder }
}

const OLD = 'Folionix_1.0.0_x64.exe'

const UNASKED = { 'thesis.txt': 'overwritten', '.profile': 'planted' }

test('of a signed package only the installer comes out', async () => {
  const { reply, folder } = await install(await packageOf({ ...SIGNED, ...UNASKED }))
  expect(reply).toMatchObject({ status: 1 })
  await vi.waitUntil(() => existsSync(path.join(folder, 'installed')), { timeout: 60_000 })
  expect(readdirSync(folder).sort()).toEqual(['Folionix.zip', INSTALLER, 'installed', 'thesis.txt'])
})

test.each<{ why: string; files?: Files; key?: string; exeName?: string; cut?: number }>([
  { why: 'not signed', files: { [INSTALLER]: SCRIPT } },
  { why: "not the maker's", files: { ...SIGNED, [INSTALLER]: `${SCRIPT} ` } },
  { why: "not the maker's", key: newMaker().key },
  { why: "not the maker's", files: { [INSTALLER]: SCRIPT, [`${INSTALLER}.sig`]: maker.signatureOf(OLD) } },
  { why: 'no newer', files: { [OLD]: SCRIPT, [`${OLD}.sig`]: maker.signatureOf(OLD) }, exeName: OLD },
  { why: 'without FOLIONIX_UPDATE_KEY', key: '' },
  { why: 'holds no Folionix_1_x64.exe', exeName: 'Folionix_1_x64.exe' },
  { why: 'is a path', exeName: 'Folionix_/../../other_x64.exe' },
  { why: 'Compressing Install Error: ', cut: 40 }
])('nothing is started or left: $why', async ({ why, files = SIGNED, key, exeName, cut }) => {
  const content = await packageOf({ ...files, ...UNASKED })
  const { reply, folder } = await install(content.subarray(0, cut), key, exeName)
  expect(reply).toMatchObject({ status: -1, msg: expect.stringContaining(why) })
  expect(readdirSync(folder).sort()).toEqual(['Folionix.zip', 'thesis.txt'])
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
