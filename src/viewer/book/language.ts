import type { ConfigLanguageEntry } from '@share/book/blocks.ts'

/** What browsers and screen readers call the languages that come with the program. */
const TAGS: Record<string, string | undefined> = {
  Arabic: 'ar',
  Chinese: 'zh-Hans',
  'Chinese(Traditional)': 'zh-Hant',
  Dutch: 'nl',
  English: 'en',
  French: 'fr',
  German: 'de',
  Greek: 'el',
  Hebrew: 'he',
  Indonesian: 'id',
  Italian: 'it',
  Japanese: 'ja',
  Korean: 'ko',
  Macedonian: 'mk',
  Persian: 'fa',
  Portuguese: 'pt',
  Romanian: 'ro',
  Russian: 'ru',
  Spanish: 'es',
  Turkish: 'tr'
}

const RIGHT_TO_LEFT_TAGS = ['ar', 'fa', 'he']
const RIGHT_TO_LEFT_LETTER = /[\u0590-\u08ff]/
const REFERENCES: Record<string, string | undefined> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: ' '
}
const LAST_CODE_POINT = 0x10ffff

/** The first language is the book's own; the reader may ask for another by its name. */
export const chooseLanguage = (
  languages: ConfigLanguageEntry[],
  asked: string | null
): ConfigLanguageEntry | undefined => languages.find(({ language }) => language === asked) ?? languages[0]

/** An author's own language has a name that tells nothing, but its letters tell the direction. */
export function writingOf({ language, ...texts }: ConfigLanguageEntry): { lang: string; dir: 'ltr' | 'rtl' } {
  const lang = TAGS[language] ?? 'und'
  const isRightToLeft =
    lang === 'und'
      ? Object.values(texts).some((text) => RIGHT_TO_LEFT_LETTER.test(text))
      : RIGHT_TO_LEFT_TAGS.includes(lang)
  return { lang, dir: isRightToLeft ? 'rtl' : 'ltr' }
}

/** Some catalogues carry line breaks and references of HTML; texts are always shown as text. */
export const plainText = (text: string) =>
  text.replace(/<br\s*\/?>/gi, '\n').replace(/&(#?\w+);/g, (whole, name: string) => {
    const code = /^#(\d+|x[\da-f]+)$/i.test(name) ? Number(`0${name.slice(1)}`) : 0
    if (code > 0 && code <= LAST_CODE_POINT) return String.fromCodePoint(code)
    return Object.hasOwn(REFERENCES, name) ? REFERENCES[name]! : whole
  })
