export { ClickOutside } from './clickOutside.ts'
export { default as LightBox } from './LightBox.vue'
export { default as MessageBox } from './MessageBox.vue'
