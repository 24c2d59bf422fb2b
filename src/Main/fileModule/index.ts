export { addLeftPanelListener } from './addLeftPanelListener.ts'
export { addToolbarListener } from './addToolbarListener.ts'
export { inTurn } from './inTurn.ts'
