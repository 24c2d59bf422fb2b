import fs from 'node:fs/promises'
import path from 'node:path'

/** Moves a folder's contents into another on the same disk. Files of the same name are replaced, others stay. */
export async function moveInto(source: string, target: string) {
  for (const entry of await fs.readdir(source, { withFileTypes: true })) {
    const from = path.join(source, entry.name)
    const to = path.join(target, entry.name)
    const existing = await fs.stat(to).catch(() => null)
    if (entry.isDirectory() && existing?.isDirectory()) await moveInto(from, to)
    else await fs.rename(from, to)
  }
}
