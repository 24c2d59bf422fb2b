export { holdsSavedWork, isMediaEditorInForce, readEditor, readMediaEditor } from './annotationFiles.ts'
export { positionFileNumber, readSearchConfig, readTextPosition, relabelPositionFile, wordsOf } from './searchFiles.ts'
