export { default } from './LeftAssist.vue'
