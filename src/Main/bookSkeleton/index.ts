export { createTempBook, VIEWER_SCRIPTS } from './createTempBook.ts'
export { createTempDir, findTempDirs, inTempDir } from './createTempDir.ts'
export { ProjectDirectory } from './ProjectDirectory.ts'
export { createFolderStructure, File, Folder } from './folderStructure.ts'
