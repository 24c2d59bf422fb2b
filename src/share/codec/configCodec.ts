import { decodeBase64, encodeBase64, toBytes } from './bytes.ts'
import { rc4 } from './rc4.ts'

/**
 * The key under which a book's `bookConfig` is written. Every viewer in circulation carries it, so a build that
 * sets another one (FOLIONIX_BOOK_KEY) opens no books of the others.
 */
const key = toBytes(APP_BOOK_KEY)

/** The text that config.js holds in place of the `bookConfig` record. */
export const encodeConfig = (bookConfig: object): string =>
  encodeBase64(rc4(key, new TextEncoder().encode(JSON.stringify(bookConfig))))

/** The record back; throws when the text is no encoded record. */
export const decodeConfig = <T extends object = Record<string, unknown>>(text: string): T =>
  JSON.parse(new TextDecoder().decode(rc4(key, decodeBase64(text))))
