export { default } from './LeftLanguage.vue'
