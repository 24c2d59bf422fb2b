import { readFile, rename, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { BuildContext } from '../context.ts'
import { packageName, PRODUCT_DIFF_VERSION } from '../share/editions.ts'

/** The project's own manifest has the name and version of the edition that was built last. */
export async function nameProject({ root, salt }: BuildContext) {
  const file = path.join(root, 'package.json')
  const before = await readFile(file, 'utf8')
  const manifest = { ...JSON.parse(before), name: packageName(salt), version: PRODUCT_DIFF_VERSION[salt] }
  const after = JSON.stringify(manifest, null, 2) + '\n'
  if (after === before) return
  // Other programs may read it at any moment.
  const aside = `${file}.${process.pid}`
  await writeFile(aside, after)
  await rename(aside, file)
}
