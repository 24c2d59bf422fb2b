export { addLeftPanelListener } from './addLeftPanelListener.ts'
export { addToolbarListener } from './addToolbarListener.ts'
export { formatProjectFile } from './formatProjectFile.ts'
export { refuseLoss } from './refuseLoss.ts'
