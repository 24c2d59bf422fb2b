import { ErrorReturnData } from '@share/misc/returnData.ts'

/** What has really gone wrong behind the fixed messages of the steps: the full disk, the missing permission. */
export function reasonOf(error: unknown): string {
  if (!(error instanceof Error)) return String(error ?? '')
  return reasonOf(error.cause) || error.message
}

/** The reply to a request that has failed: the step's message, and the reason for the user. */
export const failedWith = (error: Error, message = error.message): ErrorReturnData =>
  Object.assign(new ErrorReturnData(message), { reason: reasonOf(error) })
