import { logger } from '../logger/index.ts'

/** Gives a step's failure the message that the window knows. What went wrong is logged, and stays as the cause. */
export async function named<Result>(
  message: string,
  step: () => Promise<Result>,
  logLine = message
): Promise<Result> {
  try {
    return await step()
  } catch (error) {
    logger.error(logLine, error)
    throw new Error(message, { cause: error })
  }
}
