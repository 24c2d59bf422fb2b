import type { Channels } from '../channels.ts'
import { LOG_LEVELS, logger, type LogLevel } from './logger.ts'

/** Windows write to the same log. */
export function addLoggerListener(channels: Channels) {
  channels.on('WRITE_LOGGER', (_window, message, type = 'info', ...values) => {
    if (LOG_LEVELS.includes(type as LogLevel)) logger[type as LogLevel](message, ...values)
  })
}
