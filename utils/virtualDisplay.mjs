/** A screen for machines that have none, with the window manager that maximising needs. */
import { spawn } from 'node:child_process'

/** @param {{ width: number, height: number }} size */
export async function startVirtualDisplay({ width, height }) {
  // The server picks a free display number and writes it to its third descriptor.
  const server = spawn(
    'Xvfb',
    ['-displayfd', '3', '-screen', '0', `${width}x${height}x24`, '-nolisten', 'tcp', '-noreset'],
    { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] }
  )
  const display = `:${await firstLine(server, server.stdio[3])}`
  const manager = spawn('openbox', ['--sm-disable', '--startup', 'echo ready'], {
    stdio: ['ignore', 'pipe', 'ignore'],
    env: { ...process.env, DISPLAY: display }
  })
  await firstLine(manager, manager.stdout)
  return {
    display,
    stop() {
      manager.kill()
      server.kill()
    }
  }
}

/** @returns {Promise<string>} */
function firstLine(child, stream) {
  return new Promise((resolve, reject) => {
    const fail = () => reject(new Error(`${child.spawnfile} can't be started.`))
    child.once('error', fail)
    child.once('exit', fail)
    stream.once('data', (data) => resolve(String(data).trim()))
  })
}
