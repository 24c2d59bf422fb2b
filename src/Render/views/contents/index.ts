export { default } from './LeftContents.vue'
