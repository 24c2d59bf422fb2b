export { CaptureWindow, type OpenOffscreen } from './CaptureWindow.ts'
export {
  copyEditorPage,
  editorCatalog,
  initEditorConfig,
  removeStaticFolder,
  workingBook
} from './editorFolder.ts'
export { keepPagePicture } from './keepPagePicture.ts'
