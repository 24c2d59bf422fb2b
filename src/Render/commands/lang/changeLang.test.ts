// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { answers, sent, succeed } from '@render/testing/host.ts'
import { store } from '@render/store/index.ts'
import { changeLang, initUserLang } from './changeLang.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { sortLangList } from '@render/commonUtils/lang/langList.ts'

const languageNow = () => [i18n.locale, document.documentElement.lang, store.Main.lang]

beforeEach(() => {
  sent.length = 0
  i18n.register('zh-CN', { toolbar: { file: '文件' } })
  store.Main.INIT_SETTING_INFO()
})

test('the stored language comes back, with English for what it lacks', async () => {
  answers.set('GET_STORE', succeed('zh-cn'))
  await initUserLang()
  expect(languageNow()).toEqual(['zh-CN', 'zh-CN', 'zh-CN'])
  expect(sent).toContainEqual(['SET_STORE', 'APP_LANG', 'zh-CN'])
  expect([i18n.t('toolbar.file'), i18n.t('toolbar.help')]).toEqual(['文件', 'Help'])
})

test('a language without a catalogue changes nothing', async () => {
  await changeLang('en')
  sent.length = 0
  await expect(changeLang('xx')).rejects.toThrow('Not found language file!')
  expect(languageNow()).toEqual(['en', 'en', 'en'])
  expect(sent).toEqual([])
})

test('every language that the pickers offer can be shown', async () => {
  for (const { lang } of sortLangList()) {
    await changeLang(lang)
    expect(i18n.locale).toBe(lang)
  }
})

test('the pickers go by first letters only', () => {
  const order = sortLangList().map(({ lang }) => lang)
  expect(order.join(' ')).toBe(
    'ar cs de da en es fr fi hi he hu it ja ko no nl pt pl ro ru sv th tr uk zh-CN zh-tc'
  )
})
