import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { nextTick } from 'vue'
import { store } from '@render/store/index.ts'
import { getStoreData, setStoreData } from '@render/commonUtils/storeData.ts'
import { readCatalogue } from '@render/commonUtils/lang/catalogues.ts'
import { i18n, setI18nLanguage, type I18n } from '@render/commonUtils/lang/i18n.ts'

async function loadLocaleMessages(instance: I18n, code: string) {
  instance.register(code, await readCatalogue(code))
  await nextTick()
}

/** Shows the window in another language and remembers it. A language that can't be read changes nothing. */
export async function changeLang(code: string) {
  try {
    if (!i18n.has(code)) await loadLocaleMessages(i18n, code)
  } catch (error) {
    throw new Error('Not found language file!', { cause: error })
  }
  setI18nLanguage(i18n, code)
  await nextTick()
  store.Main.SET_APP_LANG(code)
  setStoreData(SettingsStoreTypes.APP_LANG, code)
}

/** Shows a starting window in the language that was chosen last. */
export async function initUserLang() {
  const stored = await getStoreData<string>(SettingsStoreTypes.APP_LANG)
  if (!stored || stored === 'en') return
  await changeLang(String(stored) === 'zh-cn' ? 'zh-CN' : stored)
}
