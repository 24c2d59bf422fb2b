/** Takes a program's output piece by piece; a piece may end within a line. */
export function lineReader(onLine: (line: string) => void) {
  let unfinished = ''
  return (chunk: string) => {
    const lines = (unfinished + chunk).split('\n')
    unfinished = lines.pop()!
    for (const line of lines) onLine(line)
  }
}
