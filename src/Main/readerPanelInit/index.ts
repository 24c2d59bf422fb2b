export { createWindow } from './createWindow.ts'
