import { cp, mkdir } from 'node:fs/promises'
import path from 'node:path'
import type { BuildContext } from '../context.ts'

/** resources/ has the same layout as what is shipped beside the program. */
export async function copyResources({ root, resourcesDir }: BuildContext) {
  await mkdir(resourcesDir, { recursive: true })
  await cp(path.join(root, 'resources'), resourcesDir, { recursive: true })
}
