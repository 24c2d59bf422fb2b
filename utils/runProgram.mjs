import { spawn } from 'node:child_process'
import path from 'node:path'
import { hasDisplay } from './setUp.mjs'

/**
 * Runs the program that was built into this folder, on a virtual display if there is no other. Gives its exit code.
 * @param {string} folder
 * @param {string[]} files
 * @param {NodeJS.ProcessEnv} settings
 */
export async function runProgram(folder, files, settings = {}) {
  const env = { ...process.env, ...settings }
  let stopDisplay = () => {}
  if (!hasDisplay) {
    const { startVirtualDisplay } = await import('./virtualDisplay.mjs')
    const { display, stop } = await startVirtualDisplay({ width: 1280, height: 800 })
    console.log(`This machine has no display, so the program runs on a virtual one: ${display}`)
    env.DISPLAY = display
    stopDisplay = stop
  }
  const program = spawn(path.join(folder, 'Folionix'), [path.join(folder, 'app/Main/index.js'), ...files], {
    stdio: 'inherit',
    env
  })
  // The program closes its window and ends by itself.
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => program.kill(signal))
  const code = await new Promise((resolve) => program.on('exit', resolve))
  stopDisplay()
  return code ?? 1
}
