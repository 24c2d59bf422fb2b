import { spawn } from 'node:child_process'
import { once } from 'node:events'

/** Starts an installer that goes on when this program ends. Nobody waits for its end. */
export async function toInstall(exePath: string) {
  const installer = spawn(exePath, [], { detached: true, stdio: 'ignore' })
  installer.unref()
  await once(installer, 'spawn')
}
