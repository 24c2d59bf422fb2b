export { createWindow } from './createWindow'
export { checkWindowSize, type StoredBounds } from './checkWindowSize'
export { getWindowOptions, windowFactory } from './windowFactory'
