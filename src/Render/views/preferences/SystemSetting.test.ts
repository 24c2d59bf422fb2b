// @vitest-environment happy-dom
import { ErrorReturnData } from '@share/misc/returnData.ts'
import type { UserPreferences } from '@share/settings/userPreferences.ts'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { createApp, type App } from 'vue'
import { answers, sent, succeed } from '@render/testing/host.ts'
import { press } from '@render/testing/page.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { store } from '@render/store/index.ts'
import SystemSetting from './SystemSetting.vue'

const { Home, Main } = store
const stored: UserPreferences = {
  temp_path: '/home/zoé/tmp',
  userData_path: '/home/zoé/.config',
  isPathError: true,
  tempDiskSize: 12.34,
  autoUpdate: true,
  output: true
}

let dialog: App
function open(preferences: Partial<UserPreferences> = {}) {
  Home.INIT_USER_PREFERENCES({ ...stored, ...preferences })
  Home.SHOW_SYS_SETTING(true)
  dialog = createApp(SystemSetting).use(i18n)
  dialog.mount(document.body.appendChild(document.createElement('div')))
}
afterEach(() => {
  dialog.unmount()
  document.body.innerHTML = ''
})

const browseTo = async (folder: string) => {
  answers.set('SHOW_OPEN_WINDOW', succeed([folder]))
  await press('Browse')
  await expect.poll(() => document.querySelector('input')?.value).toBe(folder)
}
const setting = () => sent.find(([channel]) => channel === 'SET_SYS_SETTING')?.[1]

beforeEach(() => {
  Home.$reset()
  Main.$reset()
  sent.length = 0
  answers.set('READ_DISK_SPACE', succeed(1.99))
  answers.set('GET_SYSTEM_PATH_INFO', () => ({ publicPath: '', tempPath: '/data' }))
  answers.set('SET_SYS_SETTING', succeed({ projectHtmlPath: '/data/project/index.html' }))
})

test('with an unusable working folder the dialog stays until a usable one is confirmed', async () => {
  open()
  for (const button of ['Cancel', 'Confirm']) await press(button)
  await browseTo('/home/anna/Bücher')
  await press('Confirm')
  expect(Home.isShowSystemSetting).toBe(true)
  expect(setting()).toBeUndefined()

  await browseTo('/data/Book Work')
  await expect.poll(() => document.body.textContent).toContain('Low storage space (1.99 GB left)')
  await press('Confirm')
  await expect.poll(() => Home.isShowSystemSetting).toBe(false)
  expect(setting()).toMatchObject({ temp_path: '/data/Book Work', isPathError: false, tempDiskSize: 1.99 })
  expect(Home.userPreferences.temp_path).toBe('/data/Book Work')
  expect(Main.projectImportInfo.projectHtmlPath).toBe('/data/project/index.html')
})

test('preferences that can not be stored stay in the dialog, which says why', async () => {
  answers.set('SET_SYS_SETTING', () => new ErrorReturnData('fail to set system setting', -1, 'ENOSPC: mkdir'))
  open({ temp_path: '/tmp', isPathError: false })
  await press('Output')
  await press('Remember Output Settings')
  await press('Confirm')
  await expect.poll(() => document.body.textContent).toMatch(/system setting\nThere is not enough disk space/)
  expect(setting()).toMatchObject({ output: false })
  expect([Home.isShowSystemSetting, Home.userPreferences.output]).toEqual([true, true])
})
