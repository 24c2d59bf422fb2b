/** Measures the program as it is built: `npm run bench`, or `npm run bench -- project` for one part. Never fails. */
import { execFileSync } from 'node:child_process'
import { readdir } from 'node:fs/promises'
import path from 'node:path'

const BENCH = '.bench.ts'
const folder = import.meta.dirname

execFileSync(process.execPath, [path.join(folder, '../../utils/build/ensure.ts')], { stdio: 'inherit' })

const names = (await readdir(folder))
  .filter((name) => name.endsWith(BENCH))
  .map((name) => name.slice(0, -BENCH.length))
const wanted = process.argv.slice(2)
for (const name of wanted.length ? wanted : names.sort()) {
  console.log(`\n${name}`)
  try {
    await (await import(path.join(folder, name + BENCH))).default()
  } catch (error) {
    console.log(`  not measured: ${(error as Error).message}`)
  }
}
process.exit()
