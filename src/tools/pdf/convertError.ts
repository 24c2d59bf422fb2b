/** How the converter programs end. The main process knows a failure by this number alone. */
export const ExitCode = {
  unknown: 1,
  success: 2,
  badArguments: 3,
  wrongPassword: 5,
  notReadable: 6,
  outline: 7,
  links: 8,
  searchTexts: 9,
  other: 10,
  tooManyPages: 11
} as const

export class ConvertError extends Error {
  constructor(
    readonly exitCode: number,
    message: string
  ) {
    super(message)
  }
}

/** Ends the program with the code that tells how the work went; the reason goes to standard error. */
export async function endWithResult(work: () => Promise<void>, success: number = ExitCode.success) {
  let code = success
  try {
    await work()
  } catch (error) {
    code = error instanceof ConvertError ? error.exitCode : ExitCode.unknown
    process.stderr.write(`${error instanceof Error ? error.message : error}\n`)
  }
  process.exit(code)
}
