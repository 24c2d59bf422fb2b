import { MessageTypes } from '@share/communicationTypes/messageTypes.ts'
import { ReturnData } from '@share/misc/returnData.ts'
import type { ProjectSaveRequest } from '@share/moduleTypes/projectFile.ts'
import type { Channels } from '../channels.ts'
import { addSignatureListener } from '../signatures/index.ts'
import { failedWith } from '../utils/index.ts'
import { deleteRecentProject, readRecentProjectList, saveRecentProject } from './recentProjects.ts'
import { vdpkSave } from './vdpkSave.ts'

export function addToolbarListener(channels: Channels, appVersion: string) {
  channels.handle(MessageTypes.SAVE_VDPK, (_window, request: ProjectSaveRequest) =>
    vdpkSave(request).then(
      (savedPath) => new ReturnData(savedPath),
      (error: Error) => failedWith(error)
    )
  )
  channels.handle(MessageTypes.SAVE_RECENT_PROJECT, (_window, path: string) => saveRecentProject(path))
  addSignatureListener(channels)
  channels.handle(MessageTypes.READ_RECENT_PROJECT_LIST, readRecentProjectList)
  channels.handle(MessageTypes.DELETE_RECENT_PROJECT_LIST, (_window, path: string) =>
    deleteRecentProject(path)
  )
  channels.handle(MessageTypes.APP_VERSION, () => appVersion)
}
