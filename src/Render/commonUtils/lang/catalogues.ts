import type { Catalogue } from './i18n.ts'

/** Catalogue files keep their older names. */
const V1LangKeyMapV2LangKey: Record<string, string> = {
  en: 'en',
  'zh-CN': 'zh-CN',
  ja: 'ja-JP',
  hi: 'HI',
  ar: 'ar-SA',
  fr: 'FR',
  de: 'de-DE',
  ko: 'KO',
  pt: 'pt-PT',
  ro: 'ro-RO',
  es: 'es-ES',
  th: 'th-TH',
  'zh-tc': 'zh-TW',
  fi: 'fi-FI',
  da: 'da-DK',
  he: 'he-IL',
  it: 'it-IT',
  no: 'no-NO',
  tr: 'tr-TR',
  cs: 'cs-CZ',
  ru: 'ru-RU',
  hu: 'hu-HU',
  nl: 'nl-NL',
  pl: 'pl-PL',
  sv: 'sv-SE',
  uk: 'uk-UK'
}

/** English is part of the program; every other catalogue is read when its language is first chosen. */
const catalogues = import.meta.glob<Catalogue>(['./files/*.json', '!./files/en.json'], { import: 'default' })

const placeOf = (code: string) => `./files/${V1LangKeyMapV2LangKey[code]}.json`

export const hasCatalogue = (code: string) => code === 'en' || placeOf(code) in catalogues

export async function readCatalogue(code: string): Promise<Catalogue> {
  if (!(placeOf(code) in catalogues)) throw new Error(`There is no catalogue for the language ${code}.`)
  return catalogues[placeOf(code)]()
}
