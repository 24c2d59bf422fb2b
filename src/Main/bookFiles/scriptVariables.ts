/** The beginning of a statement, or the end of the script. */
const ASSIGNMENT = /[\s;]*(?:var\s+([\w$]+)\s*=|$)/y
/** A text, a bracket, or a run of anything else that belongs to a JSON value. */
const JSON_PART = /"[^"\\]*(?:\\.[^"\\]*)*"|[[{]|[\]}]|[^\s"[\]{},:;]+/g

function endOfValue(script: string, start: number): number {
  let depth = 0
  JSON_PART.lastIndex = start
  for (let part = JSON_PART.exec(script); part; part = JSON_PART.exec(script)) {
    if (part[0] === '{' || part[0] === '[') depth++
    if (part[0] === '}' || part[0] === ']') depth--
    if (depth === 0) return JSON_PART.lastIndex
  }
  throw new SyntaxError('The script ends inside a value.')
}

/** The variables that a script sets to JSON values. The script is read, never run. */
export function readScriptVariables(script: string): Record<string, unknown> {
  const variables: [name: string, value: unknown][] = []
  ASSIGNMENT.lastIndex = 0
  for (;;) {
    const assignment = ASSIGNMENT.exec(script)
    if (!assignment) throw new SyntaxError('The script holds more than assignments of JSON values.')
    const name = assignment[1]
    if (!name) return Object.fromEntries(variables)
    const start = ASSIGNMENT.lastIndex
    const end = endOfValue(script, start)
    variables.push([name, JSON.parse(script.slice(start, end))])
    ASSIGNMENT.lastIndex = end
  }
}
