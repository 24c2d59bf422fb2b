const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/'
const CODES = Uint8Array.from(ALPHABET, (character) => character.charCodeAt(0))
const PADDING = '='.charCodeAt(0)

/** One byte a character. */
export const toBytes = (text: string) => Uint8Array.from(text, (character) => character.charCodeAt(0))

/** Page images of some megabytes go through here, so the loop takes three bytes at a time. */
export function encodeBase64(bytes: Uint8Array): string {
  const text = new Uint8Array(Math.ceil(bytes.length / 3) * 4).fill(PADDING)
  let end = 0
  for (let i = 0; i < bytes.length; i += 3) {
    const triple = (bytes[i] << 16) | ((bytes[i + 1] ?? 0) << 8) | (bytes[i + 2] ?? 0)
    text[end++] = CODES[triple >> 18]
    text[end++] = CODES[(triple >> 12) & 63]
    if (i + 1 < bytes.length) text[end++] = CODES[(triple >> 6) & 63]
    if (i + 2 < bytes.length) text[end++] = CODES[triple & 63]
  }
  return new TextDecoder().decode(text)
}

export function decodeBase64(text: string): Uint8Array<ArrayBuffer> {
  const characters = atob(text)
  const bytes = new Uint8Array(characters.length)
  for (let i = 0; i < bytes.length; i++) bytes[i] = characters.charCodeAt(i)
  return bytes
}
