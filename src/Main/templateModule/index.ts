export { initTemplate } from './initTemplate.ts'
