/**
 * Takes a picture of the program's main window:
 * npm run look -- out.png [--size 1280x800] [--edition pro] [--open book.vdpk] [script.ts]
 * The script's default function gets the running program first.
 */
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { parseArgs } from 'node:util'
import { editionNamed } from '../../utils/build/share/editions.ts'
import { ensureBuilt, startProgram } from './program.ts'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    size: { type: 'string', default: '1280x800' },
    open: { type: 'string' },
    edition: { type: 'string' }
  }
})
const [picture, script] = positionals
const [width, height] = values.size.split('x').map(Number)

const edition = editionNamed(values.edition)
await ensureBuilt(edition)
const program = await startProgram({
  args: values.open ? [path.resolve(values.open)] : [],
  screen: { width, height },
  edition
})
program.page.on('console', (message) => console.log(`page ${message.type()}: ${message.text()}`))
program.page.on('pageerror', (error) => console.log('page:', error))
try {
  await program.page.setViewport({ width, height })
  await program.page.waitForSelector('.window-buttons')
  if (script) await (await import(pathToFileURL(path.resolve(script)).href)).default(program)
  await program.page.screenshot({ path: picture as `${string}.png` })
} finally {
  process.stdout.write(program.output())
  const problems = (await program.log()).split('\n').filter((line) => /\[(WARN|ERROR)\]/.test(line))
  for (const line of problems) console.log(line)
  await program.stop()
}
process.exit()
