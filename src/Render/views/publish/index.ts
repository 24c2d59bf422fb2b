export { default as PtOutputsetting } from './html/PtOutputsetting.vue'
