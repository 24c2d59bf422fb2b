export { ShellApp } from './app'
export { openExternal, openPath, showItemInFolder } from './desktop'
export {
  showMessage,
  showOpen,
  showSave,
  type FileDialogOptions,
  type FileFilter,
  type MessageOptions
} from './dialogs'
export type { EndpointHandler } from './loopbackServer'
export type { OffscreenPage } from './offscreen'
export type { Secrets } from './secrets'
export type { Bounds, Rect, ShellWindow, WindowOptions } from './window'
