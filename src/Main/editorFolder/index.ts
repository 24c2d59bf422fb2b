export { CaptureWindow, type OpenOffscreen } from './CaptureWindow.ts'
export { copyEditorPage, editorCatalog, initEditorConfig, removeStaticFolder } from './editorFolder.ts'
export { keepPagePicture } from './keepPagePicture.ts'
