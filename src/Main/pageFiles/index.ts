export { readEditor } from './readEditor'
