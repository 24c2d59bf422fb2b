import { setTimeout as sleep } from 'node:timers/promises'
import type { ShellWindow } from '../../shell/index.ts'
import type { Channels } from '../channels.ts'
import { PUBLISH_FACTORY } from '../publishModule/index.ts'
import { emptyTempDir } from '../utils/index.ts'

const LONGEST_END = 10_000

/** The buttons of the page's own title bar. They act on the main window, whichever window sends them. */
export function addKeyboradListener(channels: Channels, window: ShellWindow) {
  channels.on('APP_RELOAD', () => window.reload())
  channels.on('TOGGLE_DEV_TOOLS', () => window.toggleDevTools())
  channels.on('CLOSE_WINDOW', async () => {
    // A publication that is cut off would leave half a book in the user's folder.
    await Promise.race([PUBLISH_FACTORY.endAll(), sleep(LONGEST_END)])
    await emptyTempDir()
    await window.close()
  })
  channels.on('MINIMIZE_WINDOW', () => window.minimize())
  channels.on('MAXIMIZE_WINDOW', () => window.toggleMaximized())
}
