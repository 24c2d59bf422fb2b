export {
  cancelUpload,
  clearUpload,
  createUploadTask,
  endUpload,
  getUploadProgress,
  oneUploadAtATime,
  toggleUpload,
  uploadBook
} from './engine/uploadClient.ts'
export { default as UploadFields } from './UploadFields.vue'
