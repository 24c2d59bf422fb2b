/** The interface languages under their own names. */
export const langList = [
  { lang: 'en', label: 'English' },
  { lang: 'zh-CN', label: '简体中文' },
  { lang: 'ja', label: '日本語' },
  { lang: 'hi', label: 'हिंदी' },
  { lang: 'ar', label: 'عربى' },
  { lang: 'fr', label: 'Français' },
  { lang: 'de', label: 'Deutsche' },
  { lang: 'ko', label: '한국어' },
  { lang: 'pt', label: 'Português' },
  { lang: 'ro', label: 'Română' },
  { lang: 'es', label: 'Español' },
  { lang: 'th', label: 'ไทย' },
  { lang: 'zh-tc', label: '繁體中文' },
  { lang: 'fi', label: 'Suomen kieli' },
  { lang: 'da', label: 'Dansk' },
  { lang: 'he', label: 'עִברִית' },
  { lang: 'it', label: 'Italiano' },
  { lang: 'no', label: 'Norsk språk' },
  { lang: 'tr', label: 'Türk' },
  { lang: 'cs', label: 'Čeština' },
  { lang: 'ru', label: 'Pусский' },
  { lang: 'hu', label: 'Magyar' },
  { lang: 'nl', label: 'Nederlands' },
  { lang: 'pl', label: 'Polskie' },
  { lang: 'sv', label: 'Svenska språket' },
  { lang: 'uk', label: 'Український' }
]

/** Catalogue files keep their older names. */
export const V1LangKeyMapV2LangKey: Record<string, string> = {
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

/** The order of the pickers: by the codes' first letters alone, otherwise as listed. */
export function sortLangList() {
  return langList.toSorted((one, other) => one.lang.charCodeAt(0) - other.lang.charCodeAt(0))
}
