/** Counts what is done, and reports the percentage in the words of the given line. */
export function progressOf(total: number, line: (percentage: number) => string) {
  let done = 0
  return () => process.stdout.write(`${line((++done * 100) / total)}\n`)
}

/** With a decimal place: readers take a lone digit for the start of a longer number. */
export const progressLine = (percentage: number) => `process:${percentage.toFixed(1)}`
