const TRUE_VALUES = ['yes', 'show', 'true', '1']

/** Switches are texts ("Show", "Yes", "yes", "true") until somebody edits them, and booleans afterwards. */
export function checkBooleanLike(value: unknown): boolean {
  if (typeof value === 'boolean') return value
  if (typeof value === 'string') return TRUE_VALUES.includes(value.toLowerCase())
  return typeof value === 'number' && value !== 0
}

/** The stricter way in which the panels' switches read a setting. */
export const readsAsSwitchedOn = (value: unknown) => value === true || /^(yes|show)$/i.test(String(value))
