import { type ProgramOptions, type ProgramResult, startProgram } from '../utils/index.ts'
import type { ConvertBase } from './convertBase.ts'

const KILLED: ProgramResult = { code: null, output: '', errorOutput: '' }

/**
 * Runs a helper program to its end. While it runs the task holds it, so that a cancel can end it; what it says after a
 * cancel is ignored. A task that has ended starts nothing more.
 */
export async function runHelper(
  task: ConvertBase,
  slot: 'process' | 'execProcess',
  program: string,
  args: string[],
  { env, input, onOutput }: Pick<ProgramOptions, 'env' | 'input' | 'onOutput'> = {}
) {
  if (task.hasEnded) return KILLED
  const run = startProgram(program, args, {
    env,
    input,
    onOutput: (chunk) => {
      if (!task.isCancelled) onOutput?.(chunk)
    }
  })
  task[slot].add(run)
  try {
    return await run.finished
  } finally {
    task[slot].delete(run)
  }
}
