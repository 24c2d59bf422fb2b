import path from 'node:path'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { buildContext } from '../../utils/build/context.ts'
import { aliases } from '../../utils/build/share/aliases.ts'

const root = path.resolve(import.meta.dirname, '../..')

/** `npx vite --config tests/gallery/vite.config.ts` shows every control and dialog in a browser. */
export default defineConfig({
  root: import.meta.dirname,
  cacheDir: path.join(root, 'dist/gallery-cache'),
  plugins: [vue()],
  define: buildContext('base', root).define,
  resolve: { alias: aliases(root) },
  server: { fs: { allow: [root, path.join(root, 'node_modules')], strict: false } }
})
