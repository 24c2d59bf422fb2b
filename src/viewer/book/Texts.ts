import type { ConfigLanguageEntry } from '@share/book/blocks.ts'
import { DEFAULT_LANG_NAME, defaultLanguageItems } from '@share/viewerLanguages/defaultLanguage.ts'
import { Signal } from '../Signal.ts'

/** What a language lacks is said in English. */
const ENGLISH = new Map(defaultLanguageItems.map(({ key, value }) => [key, value]))

const REFERENCES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', nbsp: ' ' }

/** The viewer's own texts in the reader's language. */
export class Texts {
  readonly changed = new Signal()
  private entry: ConfigLanguageEntry

  /** The first language is the book's own; the reader may ask for another by its name. */
  constructor(
    readonly languages: ConfigLanguageEntry[],
    asked: string | null
  ) {
    this.entry = languages.find(({ language }) => language === asked) ??
      languages[0] ?? { language: DEFAULT_LANG_NAME }
  }

  get language() {
    return this.entry.language
  }

  choose(language: string) {
    this.entry = this.languages.find((entry) => entry.language === language) ?? this.entry
    this.changed.emit()
  }

  /** Some catalogues carry line breaks and references of HTML; texts are always shown as text. */
  get(key: string): string {
    return (this.entry[key] ?? ENGLISH.get(key) ?? key)
      .replace(/<br\s*\/?>/gi, '\n')
      .replace(/&(\w+);/g, (whole, name: string) => REFERENCES[name] ?? whole)
  }
}
