export { ClickOutside } from './clickOutside'
export { default as LightBox } from './LightBox.vue'
export { default as MessageBox } from './MessageBox.vue'
