/**
 * RC4 over a text whose characters stand for bytes: the result has the same length and holds characters 0 to 255.
 * The same call with the same key turns it back.
 */
export function rc4Transform(data: string, key: string): string {
  const state = Array.from({ length: 256 }, (_, index) => index)
  const swap = (a: number, b: number) => ([state[a], state[b]] = [state[b], state[a]])

  for (let i = 0, j = 0; i < 256; i++) {
    j = (j + state[i] + key.charCodeAt(i % key.length)) % 256
    swap(i, j)
  }

  let result = ''
  for (let n = 0, i = 0, j = 0; n < data.length; n++) {
    i = (i + 1) % 256
    j = (j + state[i]) % 256
    swap(i, j)
    result += String.fromCharCode((data.charCodeAt(n) ^ state[(state[i] + state[j]) % 256]) & 255)
  }
  return result
}
