export { addSignatureListener } from './addSignatureListener.ts'
export { APK_TOOL, createKey, storedKeyFile } from './createKey.ts'
