import path from 'node:path'
import { BOOK_KEY } from './share/bookKey.ts'
import { CONVERTER_KEY } from './share/converterKey.ts'
import { ONLINE_SETTINGS } from './share/onlineSettings.ts'
import { type EditionWord, packageName, PRODUCT_DIFF_VERSION, type Salt } from './share/editions.ts'

/** What every step of a build is told. */
export interface BuildContext {
  root: string
  edition: EditionWord
  salt: Salt
  /**
   * `dist/<edition>`, or `dist/dev` for development runs: the runtime under the program's name, `app/` with the program,
   * `resources/resources/` beside it.
   */
  outDir: string
  appDir: string
  /** What the program ships besides its own code. */
  resourcesDir: string
  /** Constants that the sources may use (see src/share/env.d.ts), as bundlers take them. */
  define: Record<string, string>
}

export const foldersIn = (outDir: string) => ({
  outDir,
  appDir: path.join(outDir, 'app'),
  resourcesDir: path.join(outDir, 'resources', 'resources')
})

export function buildContext(edition: EditionWord, root: string, isDev = false): BuildContext {
  const isMac = process.platform === 'darwin'
  const salt: Salt = isMac ? `${edition}Mac` : edition
  return {
    root,
    edition,
    salt,
    ...foldersIn(path.join(root, 'dist', isDev ? 'dev' : edition)),
    define: {
      APP_SALT: JSON.stringify(salt),
      APP_IS_WINDOWS: String(!isMac),
      APP_IS_DARWIN: String(isMac),
      APP_IS_DEV: String(isDev),
      APP_API_PROXY: JSON.stringify(isDev && process.env.FOLIONIX_API_SERVICE ? 'api/' : ''),
      APP_PACKAGE_NAME: JSON.stringify(packageName(salt)),
      APP_VERSION: JSON.stringify(PRODUCT_DIFF_VERSION[salt]),
      APP_ONLINE_SETTINGS: JSON.stringify(ONLINE_SETTINGS),
      APP_BOOK_KEY: JSON.stringify(BOOK_KEY),
      APP_CONVERTER_KEY: JSON.stringify(CONVERTER_KEY)
    }
  }
}
