export { default } from './LeftPassword.vue'
