import { store } from '@render/store/index.ts'
import { importProject } from '../panels.ts'
import { mayLeaveProject } from './checkProjectSaveStatus.ts'

/** Opens the import dialog for a book that takes the place of the open one. */
export async function importNewBook(source: 'pdf' | 'image') {
  store.ToolBar.TOGGLE_REIMPORT(false)
  if (await mayLeaveProject('import')) importProject(source)
}
