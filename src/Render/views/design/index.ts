export { default } from './LeftDesign.vue'
