import { ReturnData } from '@share/misc/returnData.ts'
import type { Channels } from '../channels.ts'
import { addSignatureListener } from '../signatures/index.ts'
import { failedWith } from '../utils/index.ts'
import { deleteRecentProject, readRecentProjectList, saveRecentProject } from './recentProjects.ts'
import { cancelSave, vdpkSave } from './vdpkSave.ts'

/** Answers the toolbar above the book: saving, recent projects, signatures and the program's version. */
export function addToolbarListener(channels: Channels, appVersion: string) {
  channels.handle('SAVE_VDPK', (_window, request) =>
    vdpkSave(request).then(
      (savedPath) => new ReturnData(savedPath),
      (error: Error) => failedWith(error)
    )
  )
  channels.on('SAVE_VDPK_CANCEL', cancelSave)
  channels.handle('SAVE_RECENT_PROJECT', (_window, path) => saveRecentProject(path))
  addSignatureListener(channels)
  channels.handle('READ_RECENT_PROJECT_LIST', readRecentProjectList)
  channels.handle('DELETE_RECENT_PROJECT_LIST', (_window, path) => deleteRecentProject(path))
  channels.handle('APP_VERSION', () => appVersion)
}
