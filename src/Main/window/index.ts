export { createWindow } from './createWindow.ts'
export { restoreMacWindows } from './restoreMacWindows.ts'
