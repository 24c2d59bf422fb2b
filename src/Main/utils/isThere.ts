import { lstat } from 'node:fs/promises'

/** Also true for a link that leads nowhere: it is in the way all the same. */
export const isThere = (place: string) => lstat(place).then(Boolean, () => false)
