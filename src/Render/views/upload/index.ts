export { default as HTMLSearch } from './HTMLSearch.vue'
export { UploadRun, UploadState } from './UploadRun.ts'
