/** A failure ends the program with status 1. Its reason is the last line of the error output, fit to be shown. */
export function runProgram(main: (args: string[]) => Promise<void>) {
  main(process.argv.slice(2)).catch((error: Error) => {
    console.error(error.message)
    process.exitCode = 1
  })
}

/** The values of the named options, in the order of the names. All of them are needed. */
export function readOptions<const Names extends string[]>(args: string[], names: Names) {
  return names.map((name) => {
    const value = args.find((_, index) => index % 2 === 1 && args[index - 1] === name)
    if (value === undefined) throw new Error(`The option ${name} is missing.`)
    return value
  }) as { [Index in keyof Names]: string }
}
