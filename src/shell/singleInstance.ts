import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import os from 'node:os'
import path from 'node:path'

/**
 * True for the first running instance that keeps its data in this folder. The lock ends with the process.
 * `onNextStart` hears of every later start.
 */
export async function lockSingleInstance(folder: string, onNextStart: () => void): Promise<boolean> {
  const name = `one-${createHash('sha256').update(folder).digest('hex').slice(0, 24)}`
  const address = lockAddress(name)
  if (await listen(address, onNextStart)) return true
  if (await answers(address)) return false
  // Left behind by an instance that was killed.
  rmSync(address, { force: true })
  return listen(address, onNextStart)
}

function lockAddress(name: string) {
  if (process.platform === 'linux') return `\0${name}`
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`
  return path.join(os.tmpdir(), name)
}

const listen = (address: string, onNextStart: () => void) =>
  new Promise<boolean>((resolve) => {
    const server = createServer((socket) => {
      socket.destroy()
      onNextStart()
    })
    server.on('error', () => resolve(false))
    server.listen(address, () => resolve(true))
    server.unref()
  })

const answers = (address: string) =>
  new Promise<boolean>((resolve) => {
    const socket = connect(address, () => {
      socket.destroy()
      resolve(true)
    })
    socket.on('error', () => resolve(false))
  })
