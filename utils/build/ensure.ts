/** Builds an edition only when its sources have changed since. */
import { execFileSync } from 'node:child_process'
import path from 'node:path'
import { lockSingleInstance } from '../../src/shell/singleInstance.ts'
import { readStamp, sourceStamp } from './stamp.ts'

const root = path.resolve(import.meta.dirname, '../..')
const edition = process.argv[2] ?? 'base'
const outDir = path.join(root, 'dist', edition)
const isCurrent = async () => (await readStamp(outDir)) === sourceStamp(root)

if (!(await isCurrent())) {
  // Two builds at once would take each other's files away: the later one waits for the end of the first.
  await lockSingleInstance(outDir, () => false)
  if (!(await isCurrent())) {
    execFileSync(process.execPath, [path.join(import.meta.dirname, 'build.ts'), edition], {
      stdio: 'inherit'
    })
  }
}
