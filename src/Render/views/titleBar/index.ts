export { default as MenuList } from './MenuList.vue'
export { listLanguages } from './menus/ToolBarOption.ts'
export { default as Toolbar } from './Toolbar.vue'
export { default as WindowButtons } from './WindowButtons.vue'
