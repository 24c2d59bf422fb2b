let count = 0

/** The prefix and the next number of the one counter that each process has. */
export const uniqueId = (prefix: string) => `${prefix}${++count}`

let lastTime = 0

/** The time in milliseconds, for a file's name: never the same twice. */
export const uniqueTime = () => (lastTime = Math.max(Date.now(), lastTime + 1))
