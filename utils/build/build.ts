/** Builds one edition into dist/<edition>: `npm run build`, `npm run build -- pro`, `npm run build -- corp`. */
import path from 'node:path'
import { buildEdition } from './buildEdition.ts'
import { buildContext } from './context.ts'
import { editionNamed } from './share/editions.ts'

const edition = editionNamed(process.argv[2])
await buildEdition(buildContext(edition, path.resolve(import.meta.dirname, '../..')))
