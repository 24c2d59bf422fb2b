import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import type { Channels } from '../channels.ts'
import { readProjectCover } from './readProjectCover.ts'

export function addProjectCoverListener(channels: Channels) {
  channels.handle('READ_PROJECT_COVER', (_window, projectPath) =>
    readProjectCover(projectPath).then(
      (cover) => new ReturnData(cover),
      (error: Error) => new ErrorReturnData(error.message)
    )
  )
}
