import type { FileHandle } from 'node:fs/promises'

const ZEROS = Buffer.alloc(64 * 1024)

export async function wipe(file: FileHandle, start: number, end: number) {
  for (let at = start; at < end; at += ZEROS.length)
    await file.write(ZEROS, 0, Math.min(ZEROS.length, end - at), at)
}
