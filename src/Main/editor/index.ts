export { addEditorListener } from './addEditorListener.ts'
