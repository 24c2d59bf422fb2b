export { addLeftPanelListener } from './addLeftPanelListener'
export { addToolbarListener } from './addToolbarListener'
export { formatProjectFile } from './formatProjectFile'
