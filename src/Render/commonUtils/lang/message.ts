export type MessageArguments = Record<string, string | number>

const PLACEHOLDER = /\{\s*(?:'([^']*)'|(\w+))\s*\}/g

/**
 * Fills a catalogue text: {name} takes the argument of that name, {'title'} shows as {title}, and one quoted
 * character shows as itself. Everything else, "|", "@" and "%" included, is plain text.
 */
export function formatMessage(text: string, args: MessageArguments = {}): string {
  return text.replace(PLACEHOLDER, (whole, quoted: string | undefined, name: string) => {
    if (quoted !== undefined) return quoted.length === 1 ? quoted : `{${quoted}}`
    return name in args ? String(args[name]) : whole
  })
}
