import { existsSync, readFileSync, writeFileSync } from 'node:fs'

/** A secret that is made at the first start and stays, for the owner's eyes only. */
export function keptText(file: string, make: () => string) {
  if (!existsSync(file)) writeFileSync(file, make(), { mode: 0o600, flush: true })
  return readFileSync(file, 'utf8')
}
