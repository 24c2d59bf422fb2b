import { showItemInFolder } from '../../shell'
import type { Channels } from '../channels'
import { logger } from '../logger'

export function addShellListener(channels: Channels) {
  channels.on('SHOW_ITEM_IN_FOLDER', (_from, place: string) => {
    showItemInFolder(place).catch((error: Error) => logger.warn('The folder was not shown:', error.message))
  })
}
