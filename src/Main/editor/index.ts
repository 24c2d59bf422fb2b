export { addEditorListener } from './addEditorListener.ts'
export { ThumbTask } from './ThumbTask.ts'
