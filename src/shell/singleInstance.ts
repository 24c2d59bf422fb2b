import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import os from 'node:os'
import path from 'node:path'

/**
 * True for the first running instance that keeps its data in this folder. The lock ends with the process.
 * `onNextStart` hears of every later start, and says whether this instance goes on; a later one waits for its end
 * otherwise.
 */
export async function lockSingleInstance(folder: string, onNextStart: () => boolean): Promise<boolean> {
  const name = `one-${createHash('sha256').update(folder).digest('hex').slice(0, 24)}`
  const address = lockAddress(name)
  while (!(await listen(address, onNextStart))) {
    if (await isHeld(address)) return false
    // Left behind by an instance that was killed.
    if (process.platform === 'darwin') rmSync(address, { force: true })
  }
  return true
}

function lockAddress(name: string) {
  if (process.platform === 'linux') return `\0${name}`
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`
  return path.join(os.tmpdir(), name)
}

const listen = (address: string, onNextStart: () => boolean) =>
  new Promise<boolean>((resolve, reject) => {
    const server = createServer((socket) => {
      socket.on('error', () => {})
      if (onNextStart()) socket.end('running')
      // Who waits for our end must not hold it up.
      else socket.unref()
    })
    server.on('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(false) : reject(error)
    )
    server.listen(address, () => resolve(true))
    server.unref()
  })

/** Without an answer the connection ends with the instance. */
const isHeld = (address: string) =>
  new Promise<boolean>((resolve) => {
    const socket = connect(address)
    socket.on('data', () => resolve(true))
    socket.on('error', () => {})
    socket.on('close', () => resolve(false))
  })
