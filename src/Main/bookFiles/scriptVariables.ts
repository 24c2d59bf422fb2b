import { readDataLiteral } from '@share/tools/dataLiteral.ts'

/** The beginning of a statement, or the end of the script. */
const ASSIGNMENT = /[\s;]*(?:var\s+([\w$]+)\s*=|$)/y

/** The variables that a script sets to JSON values. The script is read, never run. */
export function readScriptVariables(script: string): Record<string, unknown> {
  const variables: [name: string, value: unknown][] = []
  ASSIGNMENT.lastIndex = 0
  for (;;) {
    const assignment = ASSIGNMENT.exec(script)
    if (!assignment) throw new SyntaxError('The script holds more than assignments of JSON values.')
    const name = assignment[1]
    if (!name) return Object.fromEntries(variables)
    const { value, end } = readDataLiteral(script, ASSIGNMENT.lastIndex)
    variables.push([name, value])
    ASSIGNMENT.lastIndex = end
  }
}
