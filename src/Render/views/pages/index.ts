export { default } from './PageManagePanel.vue'
