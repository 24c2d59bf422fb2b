import path from 'node:path'
import { build } from 'esbuild'
import type { BuildContext } from '../context.ts'

/** The scripts that every book folder carries: source below src/viewer, name below staticResource/javascript. */
const SCRIPTS: { source: string; name: string }[] = []

export async function buildViewer({ root, resourcesDir, define }: BuildContext) {
  await Promise.all(
    SCRIPTS.map(({ source, name }) =>
      build({
        entryPoints: [path.join(root, 'src/viewer', source)],
        outfile: path.join(resourcesDir, 'staticResource/javascript', name),
        bundle: true,
        minify: true,
        platform: 'browser',
        // Books open by file address, where browsers refuse modules.
        format: 'iife',
        target: ['chrome90', 'firefox90', 'safari14'],
        define,
        tsconfig: path.join(root, 'tsconfig.json'),
        logLevel: 'warning'
      })
    )
  )
}
