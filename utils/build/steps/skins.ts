import { createWriteStream, existsSync } from 'node:fs'
import { mkdir, readdir } from 'node:fs/promises'
import path from 'node:path'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'
import type { BuildContext } from '../context.ts'

/** Every template that a book may name, in any edition: a book whose template is missing can't be opened. */
const TEMPLATES = [
  ...['Metro', 'Active', 'Brief', 'Classical', 'Clear', 'Facile', 'Float', 'Fresh', 'Gorgeous', 'Handy'],
  ...['Lively', 'Minimalist', 'Neat', 'Popular', 'Pure', 'Simple', 'Specific'],
  ...['Assort', 'Shrink', 'Primo', 'Novelty', 'Envato', 'Courts']
]

/** One archive a template: what a folder of src/viewer/skins holds is laid into the book folder as it is. */
export async function packSkins({ root, resourcesDir }: BuildContext) {
  const skins = path.join(root, 'src/viewer/skins')
  const archives = path.join(resourcesDir, 'staticResource/template')
  await mkdir(archives, { recursive: true })
  for (const template of TEMPLATES) {
    const own = path.join(skins, template)
    // A template without a skin of its own looks like the first.
    await pack(existsSync(own) ? own : path.join(skins, TEMPLATES[0]), path.join(archives, `${template}.zip`))
  }
}

async function pack(skin: string, archive: string) {
  const zip = new ZipFile()
  for (const file of await readdir(skin, { recursive: true, withFileTypes: true })) {
    if (!file.isFile()) continue
    const place = path.join(file.parentPath, file.name)
    zip.addFile(place, path.relative(skin, place).replaceAll(path.sep, '/'))
  }
  zip.end()
  await pipeline(zip.outputStream, createWriteStream(archive))
}
