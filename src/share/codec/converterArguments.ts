import { decodeBase64, encodeBase64, toBytes } from './bytes.ts'
import { rc4 } from './rc4.ts'

const key = toBytes(APP_CONVERTER_KEY)

/** Starts a text that doesn't fit one byte a character and travels as UTF-8. */
const UTF8_MARK = [0xef, 0xbb, 0xbf]

/** One argument of the inner-library converter, as it stands on the command line. */
export function paramsEnCode(text: string): string {
  const isSingleByte = [...text].every((character) => character.codePointAt(0)! < 256)
  const bytes = isSingleByte ? toBytes(text) : Uint8Array.of(...UTF8_MARK, ...new TextEncoder().encode(text))
  return encodeBase64(rc4(key, bytes))
}

export function paramsDeCode(encoded: string): string {
  const bytes = rc4(key, decodeBase64(encoded))
  const isUtf8 = UTF8_MARK.every((byte, index) => bytes[index] === byte)
  // The decoder leaves the mark out.
  return isUtf8 ? new TextDecoder().decode(bytes) : String.fromCharCode(...bytes)
}
