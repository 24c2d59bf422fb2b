/** The options of a command line on which every option is followed by its value, except the given flags. */
export function readOptions(args: string[], flags: string[] = []): Map<string, string> {
  const options = new Map<string, string>()
  for (let index = 0; index < args.length; index++) {
    const name = args[index]
    options.set(name, flags.includes(name) ? '' : (args[++index] ?? ''))
  }
  return options
}
