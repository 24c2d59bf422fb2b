import { readFile, writeFile } from 'node:fs/promises'
import { strToU8, zipSync } from 'fflate'

/** Packs a protected page with its password, which is kept nowhere else: the book's viewer opens it with that. */
export async function zipPage(options: Map<string, string>) {
  const page = await readFile(options.get('-F')!)
  const files = { 'page.pdf': page, 'password.txt': strToU8(options.get('-G') ?? '') }
  // A PDF is compressed already.
  await writeFile(options.get('-W')!, zipSync(files, { level: 0 }))
}
