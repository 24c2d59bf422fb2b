export { createTempBook, VIEWER_SCRIPTS } from './createTempBook'
export { createTempDir, findTempDirs, inTempDir } from './createTempDir'
export { ProjectDirectory } from './ProjectDirectory'
