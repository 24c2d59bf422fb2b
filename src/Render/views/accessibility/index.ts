export { default } from './LeftAccessibility.vue'
