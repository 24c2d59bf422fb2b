/** `npm start [-- book.vdpk]`: opens the program, after installing and building what is missing. */
import { spawn } from 'node:child_process'
import path from 'node:path'
import { ROOT, build, hasDisplay, setUp } from './setUp.mjs'

setUp({ virtualDisplay: !hasDisplay })
build()

const env = { ...process.env }
let stopDisplay = () => {}
if (!hasDisplay) {
  const { startVirtualDisplay } = await import('./virtualDisplay.mjs')
  const { display, stop } = await startVirtualDisplay({ width: 1280, height: 800 })
  console.log(`This machine has no display, so the program runs on a virtual one: ${display}`)
  env.DISPLAY = display
  stopDisplay = stop
}

// npm runs this in the project's folder, wherever the user is.
const files = process.argv.slice(2).map((file) => path.resolve(process.env.INIT_CWD ?? '', file))
const folder = path.join(ROOT, 'dist/base')
const program = spawn(path.join(folder, 'Folionix'), [path.join(folder, 'app/Main/index.js'), ...files], {
  stdio: 'inherit',
  env
})
// The program closes its window and ends by itself.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => program.kill(signal))
program.on('exit', (code) => {
  stopDisplay()
  process.exitCode = code ?? 1
})
