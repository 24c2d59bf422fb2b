/** Builds one edition into dist/<edition>: `npm run build`, `npm run build -- pro`, `npm run build -- corp`. */
import { mkdir, rm } from 'node:fs/promises'
import path from 'node:path'
import { buildContext, type BuildContext } from './context.ts'
import type { EditionWord } from './share/editions.ts'
import { buildMain } from './steps/main.ts'
import { buildRender } from './steps/render.ts'
import { packSkins } from './steps/skins.ts'
import { buildTools } from './steps/tools.ts'
import { buildViewer } from './steps/viewer.ts'
import { copyResources } from './steps/resources.ts'
import { layOutRuntime } from './steps/runtime.ts'
import { removeStamp, sourceStamp, writeStamp } from './stamp.ts'

const EDITIONS: EditionWord[] = ['base', 'pro', 'corp']

async function build(context: BuildContext) {
  const stamp = sourceStamp(context.root)
  // A build that is broken off must not count as done.
  await removeStamp(context.outDir)
  await rm(context.appDir, { recursive: true, force: true })
  await rm(context.resourcesDir, { recursive: true, force: true })
  await mkdir(context.appDir, { recursive: true })
  await copyResources(context)
  await Promise.all([
    layOutRuntime(context),
    buildMain(context),
    buildRender(context),
    buildViewer(context),
    packSkins(context),
    buildTools(context)
  ])
  await writeStamp(context.outDir, stamp)
}

const edition = (process.argv[2] ?? 'base') as EditionWord
if (!EDITIONS.includes(edition)) {
  console.error(`There is no edition "${edition}". The editions are ${EDITIONS.join(', ')}.`)
  process.exit(1)
}
const started = performance.now()
await build(buildContext(edition, path.resolve(import.meta.dirname, '../..')))
console.log(`Built dist/${edition} in ${((performance.now() - started) / 1000).toFixed(1)} s.`)
