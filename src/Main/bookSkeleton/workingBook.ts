import { FOLDER_PATH } from '../filePath/index.ts'
import { ProjectDirectory } from './ProjectDirectory.ts'

/** The folder of the book that is open. */
export const workingBook = () => new ProjectDirectory(FOLDER_PATH().PROJECT_PATH)
