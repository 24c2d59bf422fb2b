// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import '@render/testing/host.ts'
import { getSettings } from '@share/book/settings/settingValues.ts'
import { store } from '@render/store/index.ts'
import { readPageNumberRules, writePageNumberRules } from '@share/book/pageNumberCaption.ts'
import { commitDraft, getDefaultItem, submitData } from './pageNumberRules.ts'

test.each([
  ['2-3:{N+1};', '8', '12', '5+', '8-12:{N+5};'],
  ['2-3:{R+1};', '12', '8', 'five', '2-3:{R+1};'],
  ['2-3:Old;', '-1', '4', '', '2-3:;'],
  ['2-3:Old;', '3', '3', 'Part: one', '3:Part: one;'],
  ['2-3:Old;', '', 'x', 'No.{N+5}', '2-3:No.{N+5};'],
  ['2-3:Old;', '2', '3', 'One; two;', '2-3:One two;']
])(
  'the rule %s edited to "%s" - "%s", "%s" is %s',
  (before, tempPageNum1, tempPageNum2, tempShowContent, after) => {
    const rules = readPageNumberRules(before)
    commitDraft(rules[0], { tempPageNum1, tempPageNum2, tempShowContent })
    expect(writePageNumberRules(rules)).toBe(after)
    expect(readPageNumberRules(after)).toEqual(rules)
  }
)

test('a new rule begins behind the largest page, not behind the last rule', () => {
  expect(getDefaultItem(readPageNumberRules('5-10:a;1-4:b;'))).toMatchObject({ pageNum1: 11, pageNum2: 11 })
})

test('a book that is saved right after an edit has the rules', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  store.Main.INIT_SETTING_INFO()
  store.SecondarySider.PARSE_PAGE_SETTING('1:Cover;')
  submitData()
  expect(getSettings(store.Main.settingData).pageNumberCaption).toBe('1:Cover;')
})
