export const LEAST_FREE_GIGABYTES = 2

/** The converters and the viewer need paths of printable ASCII characters. */
export const isUsablePath = (path: string) => /^[ -~]+$/.test(path)
