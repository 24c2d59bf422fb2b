import path from 'node:path'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { BOOK_KEY } from './utils/build/share/bookKey.ts'
import { CONVERTER_KEY } from './utils/build/share/converterKey.ts'

const isMac = process.platform === 'darwin'

export default defineConfig({
  plugins: [vue()],
  define: {
    APP_SALT: '"base"',
    APP_IS_WINDOWS: String(!isMac),
    APP_IS_DARWIN: String(isMac),
    APP_IS_DEV: 'false',
    APP_PACKAGE_NAME: '"Folionix"',
    APP_VERSION: '"7.5.9"',
    APP_BOOK_KEY: JSON.stringify(BOOK_KEY),
    APP_CONVERTER_KEY: JSON.stringify(CONVERTER_KEY)
  },
  resolve: { alias: { '@share': path.resolve(import.meta.dirname, 'src/share') } },
  test: {
    // The component kit imports its style sheets, which Node can't read by itself.
    server: { deps: { inline: ['element-plus'] } },
    include: ['src/**/*.test.ts', 'utils/**/*.test.ts', 'tests/**/*.test.ts'],
    // Whole-program tests start a browser; a slow machine must not fail them.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 60_000 } }
  }
})
