export { initTemplate } from './initTemplate'
