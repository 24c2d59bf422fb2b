import type { ShellWindow } from '../../shell/index.ts'
import type { Channels } from '../channels.ts'
import { emptyTempDir } from '../utils/index.ts'

/** The buttons of the page's own title bar. They act on the main window, whichever window sends them. */
export function addKeyboradListener(channels: Channels, window: ShellWindow) {
  channels.on('APP_RELOAD', () => window.reload())
  channels.on('TOGGLE_DEV_TOOLS', () => window.toggleDevTools())
  channels.on('CLOSE_WINDOW', async () => {
    await emptyTempDir()
    await window.close()
  })
  channels.on('MINIMIZE_WINDOW', () => window.minimize())
  channels.on('MAXIMIZE_WINDOW', () => window.toggleMaximized())
}
