import { strToU8, zipSync } from 'fflate'

/** Packs a protected page with its password, which is kept nowhere else: the book's viewer opens it with that. */
export const packPage = (pdf: Uint8Array, password: string) =>
  // A PDF is compressed already.
  zipSync({ 'page.pdf': pdf, 'password.txt': strToU8(password) }, { level: 0 })
