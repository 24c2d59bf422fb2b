import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { ALL_TEMPLATES } from '../../../src/share/book/systemTemplates.ts'
import type { BuildContext } from '../context.ts'
import { packFolder } from '../packFolder.ts'

/** One archive a template: what a folder of src/viewer/skins holds is laid into the book folder as it is. */
export async function packSkins({ root, resourcesDir }: BuildContext) {
  const skins = path.join(root, 'src/viewer/skins')
  const archives = path.join(resourcesDir, 'staticResource/template')
  await mkdir(archives, { recursive: true })
  for (const template of ALL_TEMPLATES) {
    const own = path.join(skins, template)
    // A template without a skin of its own looks like the first.
    await packFolder(
      existsSync(own) ? own : path.join(skins, ALL_TEMPLATES[0]),
      path.join(archives, `${template}.zip`)
    )
  }
}
