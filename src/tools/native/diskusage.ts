import { statfsSync } from 'node:fs'

export function getDiskUsage(drive: string) {
  const { bavail, bfree, blocks, bsize } = statfsSync(drive.endsWith(':') ? `${drive}\\` : drive)
  return { available: bavail * bsize, free: bfree * bsize, total: blocks * bsize }
}
