// @vitest-environment happy-dom
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { createApp } from 'vue'
import { answers, succeed } from '@render/testing/host.ts'
import { press } from '@render/testing/page.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { store } from '@render/store/index.ts'
import PersonPasswordSetting from './PersonPasswordSetting.vue'

test('a new list gives a reader his new password', async () => {
  const folder = mkdtempSync(path.join(os.tmpdir(), 'readers-test-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const list = path.join(folder, 'readers.csv')
  writeFileSync(list, 'name,password\nAnn,new')
  answers.set('SHOW_OPEN_WINDOW', succeed([list]))
  store.SecondarySider.userList = [{ userName: 'Ann', password: 'old', isChecked: false }]
  const app = createApp(PersonPasswordSetting).use(i18n)
  app.mount(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => app.unmount())

  await press('Import CSV User List')
  await expect.poll(() => store.SecondarySider.userList).toMatchObject([{ userName: 'Ann', password: 'new' }])
})
