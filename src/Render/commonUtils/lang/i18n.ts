import { shallowReactive, type App } from 'vue'
import EN from './files/en.json'
import { formatMessage, type MessageArguments } from './message.ts'

/** Sections of texts by key; a few texts stand at the root. */
export type Catalogue = Record<string, string | Record<string, string>>

interface I18nOptions {
  locale: string
  fallbackLocale: string
  messages: Record<string, Catalogue>
}

export class I18n {
  private readonly state: I18nOptions

  constructor(options: I18nOptions) {
    this.state = shallowReactive({ ...options, messages: shallowReactive({ ...options.messages }) })
  }

  get locale() {
    return this.state.locale
  }
  set locale(code: string) {
    this.state.locale = code
  }

  has(code: string) {
    return code in this.state.messages
  }

  register(code: string, catalogue: Catalogue) {
    this.state.messages[code] = catalogue
  }

  /** The text of "section.key" in the current language, else in English. A key that nobody wrote shows itself. */
  t = (key: string, args?: MessageArguments): string => {
    const text = this.find(this.state.locale, key) ?? this.find(this.state.fallbackLocale, key)
    return text === undefined ? key : formatMessage(text, args)
  }

  /** Gives every template `$t`. */
  install(app: App) {
    app.config.globalProperties.$t = this.t
  }

  private find(code: string, key: string): string | undefined {
    const [section = '', name] = key.split('.', 2)
    const found = this.state.messages[code]?.[section]
    const text = name === undefined || typeof found !== 'object' ? found : found[name]
    return typeof text === 'string' ? text : undefined
  }
}

function setLocale(instance: I18n, code: string) {
  instance.locale = code
}

export function setI18nLanguage(instance: I18n, code: string) {
  setLocale(instance, code)
  document.documentElement.lang = code
}

function setupI18n(options: I18nOptions): I18n {
  const instance = new I18n(options)
  setI18nLanguage(instance, options.locale)
  return instance
}

/** The window's texts. Every view tree that shows catalogue texts installs it. */
export const i18n = setupI18n({ locale: 'en', fallbackLocale: 'en', messages: { en: EN } })

declare module 'vue' {
  interface ComponentCustomProperties {
    $t: I18n['t']
  }
}
