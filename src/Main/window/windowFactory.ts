/** Knows the main window and the editor window. A window that was closed is still returned. */
import path from 'node:path'
import type { ShellApp, ShellWindow, WindowOptions } from '../../shell/index.ts'

type OptionSet = Omit<WindowOptions, 'bounds'>

const CANVAS = '#f3f5f8'

class WindowFactory {
  private mainWindow?: ShellWindow
  private editorWindow?: ShellWindow

  getMainWindow = () => this.mainWindow
  getEditorWindow = () => this.editorWindow

  async getFocusedWindow() {
    for (const window of [this.mainWindow, this.editorWindow]) if (await window?.isFocused()) return window
    return undefined
  }

  async createMainWindow(app: ShellApp, options: WindowOptions) {
    this.mainWindow = await app.openWindow(options)
    return this.mainWindow
  }

  async createEditorWindow(app: ShellApp, options: WindowOptions) {
    this.editorWindow = await app.openWindow(options)
    return this.editorWindow
  }
}

export const windowFactory = new WindowFactory()

/** The editor window belongs to the main window and closes with it. */
export function getWindowOptions(app: ShellApp, type: string): OptionSet {
  const options = {
    minWidth: 800,
    minHeight: 550,
    colour: CANVAS,
    bridge: path.join(app.folder, 'bridge/index.js'),
    frameScript: path.join(app.folder, 'bridge/frame.js')
  }
  return type === 'editor' ? { ...options, parent: windowFactory.getMainWindow() } : options
}
