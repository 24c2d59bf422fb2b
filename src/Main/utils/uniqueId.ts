let count = 0

/** The prefix and the next number of the process's one counter. */
export const uniqueId = (prefix: string) => `${prefix}${++count}`
