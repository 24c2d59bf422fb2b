import { expect, test } from 'vitest'
import { savedDay } from './savedDay.ts'

const now = new Date(2026, 11, 14, 9, 30).getTime()

test.each([
  [new Date(2026, 11, 14, 0, 5), 'en', 'Today'],
  [new Date(2026, 11, 13, 23, 55), 'en', 'Yesterday'],
  [new Date(2026, 11, 13, 0, 5), 'de', 'Gestern'],
  [new Date(2026, 11, 12, 23, 55), 'en', '12 December'],
  [new Date(2025, 11, 14), 'en', '14 December 2025'],
  [new Date(2026, 2, 3), 'zh-tc', '3月3日']
])('%s in %s is %s', (saved, lang, text) => {
  expect(savedDay(saved.getTime(), lang, now)).toBe(text)
})
