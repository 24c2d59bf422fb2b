export { createTempBook, VIEWER_SCRIPTS } from './createTempBook.ts'
export { createTempDir, findTempDirs, inTempDir } from './createTempDir.ts'
export { ProjectDirectory } from './ProjectDirectory.ts'
