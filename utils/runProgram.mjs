import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import path from 'node:path'
import { hasDisplay } from './setUp.mjs'

/**
 * The program that was built into this folder: its name in the manifest, and what starts it.
 * @param {string} folder
 */
export function builtProgram(folder) {
  /** @type {{ name: string }} */
  const { name } = JSON.parse(readFileSync(path.join(folder, 'app/package.json'), 'utf8'))
  return {
    name,
    runtime: path.join(folder, name.replaceAll('_', ' ')),
    script: path.join(folder, 'app/Main/index.js')
  }
}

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
    const display = await startVirtualDisplay({ width: 1280, height: 800 })
    console.log(`This machine has no display, so the program runs on a virtual one: ${display.env.DISPLAY}`)
    Object.assign(env, display.env)
    stopDisplay = display.stop
  }
  const { runtime, script } = builtProgram(folder)
  const program = spawn(runtime, [script, ...files], { stdio: 'inherit', env })
  // The program closes its window and ends by itself.
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => program.kill(signal))
  const code = await new Promise((resolve) => program.on('exit', resolve))
  stopDisplay()
  return code ?? 1
}
