import { type ProgramOptions, startProgram } from '../utils/index.ts'
import type { ConvertBase } from './convertBase.ts'

/**
 * Runs a helper program to its end and gives its exit code, null when it was killed. While it runs the task holds
 * it, so that a cancel can end it; what it says after a cancel is ignored.
 */
export async function runHelper(
  task: ConvertBase,
  slot: 'process' | 'execProcess',
  program: string,
  args: string[],
  { env, onOutput }: Pick<ProgramOptions, 'env' | 'onOutput'> = {}
) {
  const run = startProgram(program, args, {
    env,
    onOutput: (chunk) => {
      if (!task.isCancelled) onOutput?.(chunk)
    }
  })
  task[slot] = run
  try {
    return (await run.finished).code
  } finally {
    task[slot] = undefined
  }
}
