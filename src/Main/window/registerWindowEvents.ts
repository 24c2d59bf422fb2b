import type { ShellWindow } from '../../shell/index.ts'
import type { Channels } from '../channels.ts'
import { windowFactory } from './windowFactory.ts'

/** Tells the main window's page when the window is maximised, so that its title bar shows the right button. */
export function registerWindowEvents(channels: Channels, window: ShellWindow) {
  window.onMaximize(() => void window.send('MAIN_WINDOW_MAX'))
  window.onUnmaximize(() => void window.send('MAIN_WINDOW_UNMAX'))
  channels.on('is-window-maximized', async (from) => {
    const focused = await windowFactory.getFocusedWindow()
    if (focused) await from.send('is-window-maximized-reply', await focused.isMaximized())
  })
}
