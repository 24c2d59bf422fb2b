const SQLITE_FULL = 13

/** Whether something failed since the disk, or the user's share of it, is full. */
export const isForSpace = ({ code, errcode }: NodeJS.ErrnoException & { errcode?: number }) =>
  code === 'ENOSPC' || code === 'EDQUOT' || errcode === SQLITE_FULL
