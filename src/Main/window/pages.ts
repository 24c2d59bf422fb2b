import path from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { openExternal, openPath, type ShellApp } from '../../shell/index.ts'
import { logger } from '../logger/index.ts'

/** The address of a window's own page; `folder` is empty for the main window's, else it ends in a slash. */
export function pageAddress(app: ShellApp, folder = ''): string {
  const server = APP_IS_DEV && process.env.FOLIONIX_PAGE_SERVER
  if (server) return folder ? new URL(`${folder}index.html`, server).href : server
  return pathToFileURL(path.join(app.folder, 'Render', folder, 'index.html')).href
}

/** Only the program's own page may open local files this way: the frames show books, which come from anywhere. */
export async function openOutside(address: string, fromFrame: boolean) {
  const opened = await openExternal(address).then(
    () => true,
    () => false
  )
  if (opened || fromFrame) return
  const problem = await openPath(address.startsWith('file:') ? fileURLToPath(address) : address)
  if (problem) logger.warn(`open fail: ${address.split('?')[0]}`)
}
