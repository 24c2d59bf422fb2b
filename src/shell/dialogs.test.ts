import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { Desktop } from '../../tests/harness/desktop'
import { showMessage, showOpen, showSave } from './dialogs'
import type { ShellWindow } from './window'

const folder = mkdtempSync(path.join(os.tmpdir(), 'dialogs-'))
const desktop = new Desktop(path.join(folder, 'desktop'))
const setInputBlocked = vi.fn()
const parent = { setInputBlocked } as unknown as ShellWindow
const filters = [{ name: 'Project', extensions: ['vdpk'] }]

beforeAll(async () => {
  await desktop.prepare()
  vi.stubEnv('PATH', `${desktop.folder}:${process.env.PATH}`)
})
afterAll(() => {
  vi.unstubAllEnvs()
  rmSync(folder, { recursive: true })
})

test('the window takes no input while a dialog is open', async () => {
  const open = showOpen(parent, {})
  await vi.waitFor(async () => expect(await desktop.asked()).toHaveLength(1))
  expect(setInputBlocked.mock.lastCall).toEqual([true])
  await desktop.answer('/a.pdf', '/b c.pdf')
  expect(await open).toEqual(['/a.pdf', '/b c.pdf'])
  expect(setInputBlocked.mock.lastCall).toEqual([false])
})

test('a cancelled dialog gives nothing', async () => {
  await desktop.cancel()
  expect(await showOpen(parent, {})).toEqual([])
  await desktop.cancel()
  expect(await showSave(parent, {})).toBeUndefined()
  await desktop.cancel()
  expect(await showMessage(parent, { message: 'Save?', buttons: ['Yes', 'No', 'Cancel'], cancelId: 2 })).toBe(
    2
  )
})

test('a saved name gets the extension, and an existing file of that name is replaced only when the user agrees', async () => {
  await desktop.answer(path.join(folder, 'new'))
  expect(await showSave(parent, { filters })).toBe(path.join(folder, 'new.vdpk'))

  writeFileSync(path.join(folder, 'old.vdpk'), 'work')
  await desktop.answer(path.join(folder, 'old'))
  await desktop.answer('Cancel')
  await desktop.answer(path.join(folder, 'Other.VDPK'))
  expect(await showSave(parent, { filters })).toBe(path.join(folder, 'Other.VDPK'))
})
