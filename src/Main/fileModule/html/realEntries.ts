import { readdir } from 'node:fs/promises'
import path from 'node:path'

/** The names of a stranger's folder that are real files or folders. A link may lead anywhere, a pipe never ends. */
export async function realEntries(folder: string): Promise<string[]> {
  const entries = await readdir(folder, { withFileTypes: true })
  return entries.filter((entry) => entry.isFile() || entry.isDirectory()).map(({ name }) => name)
}

/** Whether every step of the way down from `folder` is real. */
export async function isRealInside(folder: string, ...way: string[]): Promise<boolean> {
  for (const [depth, name] of way.entries()) {
    const names = await realEntries(path.join(folder, ...way.slice(0, depth))).catch((): string[] => [])
    if (!names.includes(name)) return false
  }
  return true
}
