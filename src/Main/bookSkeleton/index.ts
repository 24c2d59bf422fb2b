export { createTempBook, VIEWER_SCRIPTS } from './createTempBook'
export { createTempDir, findTempDirs, inTempDir } from './createTempDir'
export {
  createFolderStructure,
  File,
  Folder,
  isFolder,
  readDirRecursive,
  type Entry
} from './folderStructure'
export { ProjectDirectory } from './ProjectDirectory'
