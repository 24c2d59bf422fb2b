export { default } from './LeftSign.vue'
