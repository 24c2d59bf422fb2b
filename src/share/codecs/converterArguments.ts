import { rc4Transform } from './rc4.ts'

/** Known to the program and to the converter that takes its arguments encoded. */
const CONVERTER_KEY = 'Vb7nQ2xKe9RtL4mZc6WpY1sHd8GuJ3fA'

/** Starts a text that doesn't fit one byte a character and travels as UTF-8. */
const UTF8_MARK = '\xef\xbb\xbf'

/** One argument of the inner-library converter, as it stands on the command line. */
export function paramsEnCode(text: string): string {
  const fitsBytes = [...text].every((character) => character.codePointAt(0)! < 256)
  const bytes = fitsBytes ? text : UTF8_MARK + String.fromCharCode(...new TextEncoder().encode(text))
  return btoa(rc4Transform(bytes, CONVERTER_KEY))
}

export function paramsDeCode(encoded: string): string {
  const bytes = rc4Transform(atob(encoded), CONVERTER_KEY)
  if (!bytes.startsWith(UTF8_MARK)) return bytes
  const utf8 = Uint8Array.from(bytes.slice(UTF8_MARK.length), (character) => character.charCodeAt(0))
  return new TextDecoder().decode(utf8)
}
