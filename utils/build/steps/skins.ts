import { createWriteStream } from 'node:fs'
import { mkdir, readdir } from 'node:fs/promises'
import path from 'node:path'
import { pipeline } from 'node:stream/promises'
import { build } from 'esbuild'
import { ZipFile } from 'yazl'
import type { BuildContext } from '../context.ts'
import { filesOf } from './licences.ts'
import { READERS_BROWSERS } from './viewer.ts'

/**
 * One archive for each sheet in src/viewer/skins. Each holds the one file style/skin.css, with its fonts inside it, so
 * that a change of the template leaves no remains in a book.
 */
export async function packSkins({ root, resourcesDir }: BuildContext) {
  const skins = path.join(root, 'src/viewer/skins')
  const archives = path.join(resourcesDir, 'staticResource/template')
  await mkdir(archives, { recursive: true })
  const bundle = await build({
    entryPoints: (await readdir(skins))
      .filter((name) => name.endsWith('.css'))
      .map((name) => path.join(skins, name)),
    outdir: archives,
    write: false,
    metafile: true,
    bundle: true,
    minify: true,
    target: READERS_BROWSERS,
    loader: { '.woff2': 'dataurl' },
    logLevel: 'warning'
  })
  for (const sheet of bundle.outputFiles) {
    const zip = new ZipFile()
    zip.addBuffer(Buffer.from(sheet.contents), 'style/skin.css')
    zip.end()
    await pipeline(zip.outputStream, createWriteStream(sheet.path.replace(/\.css$/, '.zip')))
  }
  return filesOf([bundle])
}
