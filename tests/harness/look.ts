/**
 * Takes a picture of the program's main window:
 * node tests/harness/look.ts out.png [--size 1280x800] [--open book.vdpk] [script.ts]
 * The script's default function gets the running program first.
 */
import { execFileSync } from 'node:child_process'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { parseArgs } from 'node:util'
import { startProgram } from './program.ts'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { size: { type: 'string', default: '1280x800' }, open: { type: 'string' } }
})
const [picture, script] = positionals
const [width, height] = values.size.split('x').map(Number)

execFileSync(process.execPath, [path.resolve(import.meta.dirname, '../../utils/build/ensure.ts')], {
  stdio: 'inherit'
})
const program = await startProgram({
  args: values.open ? [path.resolve(values.open)] : [],
  screen: { width, height }
})
program.page.on('console', (message) => console.log(`page ${message.type()}: ${message.text()}`))
program.page.on('pageerror', (error) => console.log('page:', error))
try {
  await program.page.setViewport({ width, height })
  if (script) await (await import(pathToFileURL(path.resolve(script)).href)).default(program)
  await program.page.screenshot({ path: picture as `${string}.png` })
} finally {
  process.stdout.write(program.output())
  const problems = (await program.log()).split('\n').filter((line) => /\[(WARN|ERROR)\]/.test(line))
  for (const line of problems) console.log(line)
  await program.stop()
}
process.exit()
