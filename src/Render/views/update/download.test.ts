// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { answers, sent, succeed } from '@render/testing/host.ts'
import { store } from '@render/store/index.ts'
import { cancelDownload, download, isPackageWaiting, tryAgain } from './download.ts'
import { splitLinks } from './splitLinks.ts'

const { Home } = store
const downloads = () => sent.filter(([channel]) => channel === 'DOWNLOAD_NEWVERSION')

beforeEach(() => {
  sent.length = 0
  Home.$reset()
  Home.GET_NEW_VERSION('8.4.0')
  answers.set('SHOW_SAVE_WINDOW', succeed('/downloads/Folionix.zip'))
  answers.set('GET_ONLINE_ADDRESSES', succeed({ downloadServer: 'https://downloads.example/' }))
})

test('a package that is complete before the reply stays complete, and is not fetched again', async () => {
  answers.set('DOWNLOAD_NEWVERSION', () => Home.DOWNLOAD_FILE_SUCCESS({ status: 'completed', path: '/' }))
  await download()
  await download()
  expect([Home.isDownloadSuccess, Home.isShowDownloadTip]).toEqual(['completed', true])
  expect(downloads()).toHaveLength(1)
})

test('a cancel while the next try waits starts no download', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  Home.isDownloadSuccess = 'cancel'
  void tryAgain()
  await vi.advanceTimersByTimeAsync(1999)
  cancelDownload()
  await vi.runAllTimersAsync()
  expect(downloads()).toEqual([])
})

test.each([
  [{}, true],
  [{ state: 0 }, false],
  [{ exeName: 'Folionix_8.3.0_x64.exe' }, false],
  [{ saveProPath: '/no such file' }, false]
])('the package of an earlier run with %j is offered: %s', async (changes, isOffered) => {
  const record = { saveProPath: process.execPath, state: 1, exeName: 'Folionix_8.4.0_x64.exe' }
  answers.set('GET_STORE', succeed({ ...record, ...changes }))
  expect(await isPackageWaiting()).toBe(isOffered)
})

test('only the web addresses of a line become links', () => {
  const runs = splitLinks('http://a.com/x?y=1, javascript:alert(1) <https://b.org>')
  expect(runs.map(({ text, isLink }) => (isLink ? `[${text}]` : text)).join('')).toBe(
    '[http://a.com/x?y=1], javascript:alert(1) <[https://b.org]>'
  )
})
