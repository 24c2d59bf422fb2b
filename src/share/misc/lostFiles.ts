/** The open book names files that are gone. The reason of the failure travels as a text, as every reason does. */

const LOST = 'The open book has lost '
const KEPT = ' The older copy was kept.'

export const lossReason = (names: string[], isOlderKept = false) =>
  `${LOST}${names.join(', ')}.${isOlderKept ? KEPT : ''}`

/** The files that the user may go on without; nothing for any other failure. */
export const filesToDoWithout = (reason = '') =>
  reason.startsWith(LOST) && !reason.endsWith(KEPT) ? reason.slice(LOST.length, -1).split(', ') : undefined
