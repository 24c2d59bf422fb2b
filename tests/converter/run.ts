import { spawnSync } from 'node:child_process'
import path from 'node:path'

const PROGRAM = path.resolve(import.meta.dirname, '../../dist/base')

/** Runs a converter program of the built edition as the main process does, and gives its exit code. */
export function runTool(place: string, ...args: string[]) {
  const tool = path.join(PROGRAM, 'resources/resources/staticResource/pdf', place)
  const { status, stdout } = spawnSync(path.join(PROGRAM, 'Folionix'), [tool, ...args], { encoding: 'utf8' })
  return { code: status, output: stdout }
}

/** Options as the main process writes them: a name, then its value. */
export const convert = (options: Record<string, string>, ...flags: string[]) =>
  runTool('newbuild/PDFConverter.exe', ...Object.entries(options).flat(), ...flags)
