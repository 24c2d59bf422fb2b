import { spawn } from 'node:child_process'
import { logger } from '../logger/index.ts'

/** Starts an installer that goes on when this program ends. Nobody waits for it. */
export function toInstall(exePath: string) {
  const installer = spawn(exePath, [], { detached: true, stdio: 'ignore' })
  installer.on('error', (error) => logger.error('The installer did not start:', error.message))
  installer.unref()
}
