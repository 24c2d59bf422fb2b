// @vitest-environment happy-dom
// @vitest-environment-options { "url": "https://books.example/", "settings": { "disableJavaScriptFileLoading": true, "handleDisabledFileLoadingAsSuccess": true } }
import { expect, test } from 'vitest'
import type { Viewer } from '../Viewer.ts'
import { addStatistics } from './statistics.ts'

test.each([
  ['G-AB12', true],
  ['UA-12-3', true],
  // A container of scripts, which anybody can fill.
  ['GTM-AB12', false]
])('readers are counted on the account %s: %s', async (account, isCounted) => {
  Reflect.deleteProperty(window, 'dataLayer')
  const settings = { reads: () => {}, text: () => account }
  addStatistics({ settings, opened: { next: async () => {} } } as unknown as Viewer)
  await new Promise((resolve) => setTimeout(resolve))
  expect('dataLayer' in window).toBe(isCounted)
})
