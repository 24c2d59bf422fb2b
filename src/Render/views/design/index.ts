export { default as LeftDesign } from './LeftDesign.vue'
