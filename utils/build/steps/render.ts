import path from 'node:path'
import vue from '@vitejs/plugin-vue'
import { build } from 'vite'
import type { BuildContext } from '../context.ts'

/** The pages of the main window and the editor window. They load from local files, so addresses are relative. */
export async function buildRender({ root, appDir, define }: BuildContext) {
  const pages = path.join(root, 'src/Render')
  await build({
    configFile: false,
    logLevel: 'warn',
    root: pages,
    base: './',
    define,
    plugins: [vue()],
    resolve: { alias: { '@share': path.join(root, 'src/share') } },
    build: {
      outDir: path.join(appDir, 'Render'),
      emptyOutDir: true,
      target: 'chrome120',
      chunkSizeWarningLimit: 4000,
      rollupOptions: {
        input: { index: path.join(pages, 'index.html'), editor: path.join(pages, 'EditorRender/index.html') }
      }
    }
  })
}
