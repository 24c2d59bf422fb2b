import { hostChannels } from './hostServices.ts'

/** Writes into the program's log. Leave out what is secret: pass messages, not whole errors. */
export function recordError(message: string, level = 'info', ...values: unknown[]) {
  hostChannels.send('WRITE_LOGGER', message, level, ...values)
}
