import type { Channel } from '@share/communicationTypes/messageTypes.ts'
import type { Channels } from '../channels.ts'

/** Stands between a test and a module's listener as the windows do. */
export function testChannels() {
  const handlers = new Map<Channel, (from: unknown, ...args: never[]) => unknown>()
  const channels: Channels = {
    handle: (channel, handler) => void handlers.set(channel, handler),
    on: (channel, listener) => void handlers.set(channel, listener)
  }
  /** Arguments and replies travel as plain data. */
  const ask = async <Reply = { data: unknown; status: number; msg: string }>(
    channel: Channel,
    ...args: unknown[]
  ) => {
    const reply = await handlers.get(channel)!({}, ...(structuredClone(args) as never[]))
    return structuredClone(reply) as Reply
  }
  return { channels, ask }
}
