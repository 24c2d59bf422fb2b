import type { Channel } from '@share/communicationTypes/messageTypes.ts'

/** How a module answers the windows: the shell's channels, held to the names that both sides know. */
export interface Channels {
  /** Exactly one handler a channel. What it throws fails the request in the page. */
  handle(channel: Channel, handler: (from: unknown, ...args: never[]) => unknown): void
  /** One-way messages. */
  on(channel: Channel, listener: (from: unknown, ...args: never[]) => void): void
}

/** For a module whose handlers last only as long as a window. */
export interface RemovableChannels extends Channels {
  removeAll(channel: Channel): void
}
