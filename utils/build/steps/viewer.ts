import path from 'node:path'
import { build, transform, type Plugin } from 'esbuild'
import { readFile } from 'node:fs/promises'
import type { BuildContext } from '../context.ts'

/** The scripts that every book folder carries: source below src/viewer/scripts, name below staticResource/javascript. */
const SCRIPTS: { source: string; name: string }[] = [
  { source: 'LoadingJS.ts', name: 'LoadingJS.js' },
  { source: 'Browser.ts', name: 'Browser.js' },
  { source: 'deString.ts', name: 'deString.js' },
  { source: 'BookPreview.ts', name: 'BookPreview.js' },
  { source: 'listenerChange.ts', name: 'listenerChange.js' },
  { source: 'pageItems.ts', name: 'pageItems.min.js' }
]

/** Books carry no style sheets of their own but a skin's, so the viewer brings its styles as texts. */
const styleTexts: Plugin = {
  name: 'style-texts',
  setup({ onLoad }) {
    onLoad({ filter: /\.css$/ }, async ({ path: file }) => {
      const { code } = await transform(await readFile(file, 'utf8'), { loader: 'css', minify: true })
      return { contents: code, loader: 'text' }
    })
  }
}

export async function buildViewer({ root, resourcesDir, define }: BuildContext) {
  await Promise.all(
    SCRIPTS.map(({ source, name }) =>
      build({
        entryPoints: [path.join(root, 'src/viewer/scripts', source)],
        outfile: path.join(resourcesDir, 'staticResource/javascript', name),
        bundle: true,
        minify: true,
        platform: 'browser',
        // Books open by file address, where browsers refuse modules.
        format: 'iife',
        target: ['chrome90', 'firefox90', 'safari15'],
        define,
        tsconfig: path.join(root, 'tsconfig.json'),
        plugins: [styleTexts],
        logLevel: 'warning'
      })
    )
  )
}
