export {
  holdsSavedWork,
  isMediaEditorInForce,
  pagesWithDrawnItems,
  readEditor,
  readMediaEditor,
  readPdfLinks
} from './annotationFiles.ts'
export {
  layEmptySearchConfig,
  positionFileNumber,
  readSearchConfig,
  readTextPosition,
  relabelPositionFile,
  wordsOf
} from './searchFiles.ts'
export { withoutUnused } from './withoutUnused.ts'
