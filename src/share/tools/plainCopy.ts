/** A deep copy that holds data alone, as a message to another process needs it. */
export const plainCopy = <T>(value: T): T => JSON.parse(JSON.stringify(value))
