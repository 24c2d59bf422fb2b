export { createWindow } from './createWindow'
export { checkWindowSize, type StoredBounds } from './checkWindowSize'
export { restoreMacWindows } from './restoreMacWindows'
export { getWindowOptions, windowFactory } from './windowFactory'
