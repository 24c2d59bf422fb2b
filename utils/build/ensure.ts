/** Builds an edition only when its sources have changed since. */
import { execFileSync } from 'node:child_process'
import path from 'node:path'
import { readStamp, sourceStamp } from './stamp.ts'

const root = path.resolve(import.meta.dirname, '../..')
const edition = process.argv[2] ?? 'base'
if ((await readStamp(path.join(root, 'dist', edition))) !== sourceStamp(root)) {
  execFileSync(process.execPath, [path.join(import.meta.dirname, 'build.ts'), edition], { stdio: 'inherit' })
}
