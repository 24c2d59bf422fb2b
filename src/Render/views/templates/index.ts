export { default as SaveTemplate } from './mine/SaveTemplate.vue'
export { default as TabsScene } from './TabsScene.vue'
export { default as TabsTemplate } from './TabsTemplate.vue'
export { default as TabsTheme } from './TabsTheme.vue'
