export { readEditor } from './readEditor.ts'
