/** Enciphers and deciphers alike. Books in circulation are read with it; it hides, it doesn't protect secrets. */
export function rc4(key: Uint8Array, data: Uint8Array): Uint8Array<ArrayBuffer> {
  const state = Uint8Array.from({ length: 256 }, (_, i) => i)
  for (let i = 0, j = 0; i < 256; i++) {
    j = (j + state[i] + key[i % key.length]) & 255
    const swapped = state[i]
    state[i] = state[j]
    state[j] = swapped
  }
  const result = new Uint8Array(data.length)
  for (let n = 0, i = 0, j = 0; n < data.length; n++) {
    i = (i + 1) & 255
    const first = state[i]
    j = (j + first) & 255
    const second = state[j]
    state[i] = second
    state[j] = first
    result[n] = data[n] ^ state[(first + second) & 255]
  }
  return result
}
