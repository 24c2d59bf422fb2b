/** A screen for machines that have none, with the window manager that maximising needs. */
import { spawn } from 'node:child_process'

/** Ends the server when our end of its input closes, however we end. */
const WHILE_WE_RUN = 'Xvfb "$@" & read -r _; kill $!'

/** Signals that end us all, as Ctrl+C does, are ours to answer: the windows close before their screen. */
const detached = true

/** @param {{ width: number, height: number }} size */
export async function startVirtualDisplay({ width, height }) {
  const screen = ['-screen', '0', `${width}x${height}x24`, '-nolisten', 'tcp', '-noreset']
  // The server picks a free display number and writes it to its third descriptor.
  const server = spawn('sh', ['-c', WHILE_WE_RUN, 'Xvfb', '-displayfd', '3', ...screen], {
    stdio: ['pipe', 'ignore', 'ignore', 'pipe'],
    detached
  })
  const display = `:${await firstLine('Xvfb', server, server.stdio[3])}`
  // It ends with its server.
  const manager = spawn('openbox', ['--sm-disable', '--startup', 'echo ready'], {
    stdio: ['ignore', 'pipe', 'ignore'],
    env: { ...process.env, DISPLAY: display },
    detached
  })
  await firstLine('openbox', manager, manager.stdout)
  return { display, stop: () => server.stdin.end() }
}

/** @returns {Promise<string>} */
function firstLine(program, child, stream) {
  return new Promise((resolve, reject) => {
    const fail = () => reject(new Error(`${program} can't be started.`))
    child.once('error', fail)
    child.once('exit', fail)
    stream.once('data', (data) => resolve(String(data).trim()))
  })
}
