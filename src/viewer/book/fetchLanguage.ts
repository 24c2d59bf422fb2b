import { languageFile } from '@share/viewerLanguages/languageFiles.ts'
import { loadScript } from '../loadScript.ts'

/** Completes the language that the reader asks for. When its file doesn't come, the book opens all the same, in English. */
export async function fetchLanguage(asked: string | null) {
  const { language: languages = [], hasLanguageFiles } = window.htmlConfig ?? {}
  const index = languages.findIndex(({ language }) => language === asked)
  if (hasLanguageFiles && index > 0) await loadScript(languageFile(index)).catch(console.error)
}
