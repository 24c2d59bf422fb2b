export { createWindow } from './createWindow'
export { restoreMacWindows } from './restoreMacWindows'
