import { logger } from '../logger/index.ts'

/** Logs what went wrong in a step, and raises the message that the window knows. */
export async function named<T>(message: string, step: () => Promise<T>): Promise<T> {
  try {
    return await step()
  } catch (error) {
    logger.error(message, error)
    throw new Error(message, { cause: error })
  }
}
