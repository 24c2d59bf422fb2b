import { spawnSync } from 'node:child_process'
import path from 'node:path'

const PROGRAM = path.resolve(import.meta.dirname, '../../dist/base')
export const VOICE_TOOLS = path.join(PROGRAM, 'resources/resources/voice')

/** Runs a speech program of the built edition as the main process does. */
export const runVoiceTool = (name: string, ...args: string[]) =>
  spawnSync(path.join(PROGRAM, 'Folionix'), [path.join(VOICE_TOOLS, name), ...args], {
    encoding: 'utf8'
  })
