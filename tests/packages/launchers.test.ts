import { mkdtempSync, readFileSync, rmSync, statSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { digestOf, DIGESTS, LAUNCHERS } from '../../utils/launchers/launchers.ts'
import { judgedTest } from './judges.ts'

test.each(LAUNCHERS)('$place is compiled from its sources as they stand', (launcher) => {
  const digests = JSON.parse(readFileSync(DIGESTS, 'utf8'))
  expect(digests[launcher.place], 'Run utils/launchers/compile.ts').toBe(digestOf(launcher))
})

judgedTest('launchers', 'the launchers compile without a warning', () => {
  const folder = mkdtempSync(path.join(os.tmpdir(), 'launchers-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  for (const { place, sources, compile } of LAUNCHERS) {
    const compiled = path.join(folder, path.basename(place))
    compile(sources, compiled)
    expect(statSync(compiled).size).toBeGreaterThan(0)
  }
})
