export { copyText, openBookAddress } from './bookAddress.ts'
export { default as ShareDialogs } from './ShareDialogs.vue'
export { useUploadHook } from './useUploadHook.ts'
export { embedIdOf } from './embedCode.ts'
