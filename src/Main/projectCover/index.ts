import { ErrorReturnData, ReturnData } from '@share/misc/returnData'
import type { Channels } from '../channels'
import { readProjectCover } from './readProjectCover'

export function addProjectCoverListener(channels: Channels) {
  channels.handle('READ_PROJECT_COVER', (_window, projectPath: string) =>
    readProjectCover(projectPath).then(
      (cover) => new ReturnData(cover),
      (error: Error) => new ErrorReturnData(error.message)
    )
  )
}
