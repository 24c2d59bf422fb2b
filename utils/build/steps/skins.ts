import { createWriteStream } from 'node:fs'
import { mkdir, readdir } from 'node:fs/promises'
import path from 'node:path'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'
import type { BuildContext } from '../context.ts'

/** One archive a template: what a folder of src/viewer/skins holds is laid into the book folder as it is. */
export async function packSkins({ root, resourcesDir }: BuildContext) {
  const skins = path.join(root, 'src/viewer/skins')
  const archives = path.join(resourcesDir, 'staticResource/template')
  await mkdir(archives, { recursive: true })
  for (const skin of await readdir(skins)) {
    const zip = new ZipFile()
    for (const file of await readdir(path.join(skins, skin), { recursive: true, withFileTypes: true })) {
      if (!file.isFile()) continue
      const place = path.join(file.parentPath, file.name)
      zip.addFile(place, path.relative(path.join(skins, skin), place).replaceAll(path.sep, '/'))
    }
    zip.end()
    await pipeline(zip.outputStream, createWriteStream(path.join(archives, `${skin}.zip`)))
  }
}
