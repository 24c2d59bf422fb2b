import { copyFile, rename } from 'node:fs/promises'

/** Scratch folders lie on one drive, so this costs nothing; where the system refuses, the file is copied. */
export const moveFile = (from: string, to: string) => rename(from, to).catch(() => copyFile(from, to))
