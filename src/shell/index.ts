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
export type { Bounds, Rect, ShellWindow, WindowOptions } from './window'
