// @vitest-environment happy-dom
import { UserInfo } from '@share/moduleTypes/account.ts'
import { NOT_SIGNED_IN } from '@share/online/serviceReplies.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { answers, succeed } from '@render/testing/host.ts'
import { store } from '@render/store/index.ts'
import { getList } from './onlineBooks.ts'

test('a sign-in that the service has ended says so and asks for a new one', async () => {
  answers.set('GET_ONLINE_ADDRESSES', succeed({ OnlineHost: 'https://host/' }))
  vi.stubGlobal('fetch', async () => Response.json({ status: NOT_SIGNED_IN }, { status: 401 }))
  onTestFinished(() => void vi.unstubAllGlobals())
  store.ToolBar.SAVE_USER_INFO(new UserInfo({ uName: 'ann', token: 'T' }))

  void getList()
  await vi.waitUntil(() => document.querySelector('input[type=password]'), 60_000)
  expect(document.body.textContent).toContain('Your login has expired. Please log in again.')
  expect(store.ToolBar.hasLoggedIn).toBe(false)
})
