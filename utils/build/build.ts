/** Builds one edition into dist/<edition>: `npm run build`, `npm run build -- pro`, `npm run build -- corp`. */
import path from 'node:path'
import { buildEdition } from './buildEdition.ts'
import { buildContext } from './context.ts'
import type { EditionWord } from './share/editions.ts'

const EDITIONS: EditionWord[] = ['base', 'pro', 'corp']

const edition = (process.argv[2] ?? 'base') as EditionWord
if (!EDITIONS.includes(edition)) {
  console.error(`There is no edition "${edition}". The editions are ${EDITIONS.join(', ')}.`)
  process.exit(1)
}
await buildEdition(buildContext(edition, path.resolve(import.meta.dirname, '../..')))
