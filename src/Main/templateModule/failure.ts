import { logger } from '../logger/index.ts'

/** For a promise's `catch`: logs what went wrong after `label`, and fails with `message` or with the error itself. */
export const failure =
  (label: string, message?: string) =>
  (error: Error): never => {
    logger.error(`${label}${error.message}`)
    throw message ? new Error(message, { cause: error }) : error
  }
