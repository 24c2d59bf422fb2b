let count = 0

/** The prefix and the next number of the one counter that each process has. */
export const uniqueId = (prefix: string) => `${prefix}${++count}`
