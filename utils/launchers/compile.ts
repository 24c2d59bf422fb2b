/** Run this after a change of a launcher's sources, and check the results in. */
import { chmodSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { digestOf, DIGESTS, LAUNCHERS, ROOT } from './launchers.ts'

for (const { place, sources, compile } of LAUNCHERS) {
  compile(sources, path.join(ROOT, place))
  chmodSync(path.join(ROOT, place), 0o644)
}
const digests = Object.fromEntries(LAUNCHERS.map((launcher) => [launcher.place, digestOf(launcher)]))
writeFileSync(DIGESTS, `${JSON.stringify(digests, null, 2)}\n`)
