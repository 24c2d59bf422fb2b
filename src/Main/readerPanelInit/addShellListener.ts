import { showItemInFolder } from '../../shell/index.ts'
import type { Channels } from '../channels.ts'
import { logger } from '../logger/index.ts'

export function addShellListener(channels: Channels) {
  channels.on('SHOW_ITEM_IN_FOLDER', (_from, place) => {
    showItemInFolder(place).catch((error: Error) => logger.warn('The folder was not shown:', error.message))
  })
}
