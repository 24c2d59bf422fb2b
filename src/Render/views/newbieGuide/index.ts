export { restartGuide } from './guide.ts'
export { default as NewbieGuideOverlay } from './NewbieGuideOverlay.vue'
