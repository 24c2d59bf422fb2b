import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import type { ShellWindow } from '../../shell/index.ts'
import type { Channels } from '../channels.ts'
import { logger } from '../logger/index.ts'
import { installVelmo } from './installVelmo.ts'
import { PackageDownload } from './PackageDownload.ts'

export function addUpdateListener(channels: Channels, window: Pick<ShellWindow, 'send'>) {
  const download = new PackageDownload(window)
  channels.handle('DOWNLOAD_NEWVERSION', (_from, { saveProPath, url }) =>
    download.downloadFile(saveProPath, url)
  )
  channels.on('PAUSE_DOWNLOAD', () => download.pause())
  channels.on('RESUME_DOWNLOAD', () => download.resume())
  channels.on('CANCEL_DOWNLOAD', () => download.cancel())

  channels.handle('INSTALL_NOW', () =>
    installVelmo().then(
      () => new ReturnData(true),
      ({ message }: Error) => {
        logger.error(message)
        return new ErrorReturnData(message)
      }
    )
  )
}
