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

/** In the order of the pickers: by the codes' first letters alone, otherwise as listed. */
export const sortLangList = () =>
  langList.toSorted((one, other) => one.lang.charCodeAt(0) - other.lang.charCodeAt(0))
