import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import type { BuildContext } from '../context.ts'
import { packFolder } from '../packFolder.ts'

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
    await packFolder(
      existsSync(own) ? own : path.join(skins, TEMPLATES[0]),
      path.join(archives, `${template}.zip`)
    )
  }
}
