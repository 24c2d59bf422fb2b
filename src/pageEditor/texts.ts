import { ref } from 'vue'

/** The section "pageEditor" of each interface catalogue, by language; put in by the build. */
declare const PAGE_EDITOR_TEXTS: Record<string, Record<string, string> | undefined>

const texts = PAGE_EDITOR_TEXTS
const language = ref('en')

export function setLanguage(code: string) {
  language.value = code.toLowerCase()
  document.documentElement.lang = code
}

export const t = (key: string) => texts[language.value]?.[key] ?? texts.en?.[key] ?? key
