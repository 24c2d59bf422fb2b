/** Messages from the pages: requests, which have exactly one handler each, and one-way messages. */
import type { Outcome } from '@share/bridge/wire.ts'
import type { Arguments, MessageName, Reply, RequestName } from '@share/communicationTypes/messageTypes.ts'
import type { ShellWindow } from './window.ts'

type Handler = (from: ShellWindow, ...args: never) => unknown

export class Channels {
  private readonly handlers = new Map<string, Handler>()
  private readonly listeners = new Map<string, Handler[]>()

  /** Answers requests on a channel. What it throws fails the request in the page. */
  handle<Name extends RequestName>(
    channel: Name,
    handler: (from: ShellWindow, ...args: Arguments<Name>) => Reply<Name> | Promise<Reply<Name>>
  ) {
    if (this.handlers.has(channel)) throw new Error(`The channel "${channel}" has a handler already.`)
    this.handlers.set(channel, handler)
  }

  on<Name extends MessageName>(
    channel: Name,
    listener: (from: ShellWindow, ...args: Arguments<Name>) => unknown
  ) {
    this.listeners.set(channel, [...(this.listeners.get(channel) ?? []), listener])
  }

  removeAll(channel: RequestName | MessageName) {
    this.handlers.delete(channel)
    this.listeners.delete(channel)
  }

  tell(from: ShellWindow, channel: string, args: unknown[]) {
    for (const listener of this.listeners.get(channel) ?? []) listener(from, ...(args as never))
  }

  async ask(from: ShellWindow, channel: string, args: unknown[]): Promise<Outcome> {
    const handler = this.handlers.get(channel)
    if (!handler) return { error: `No handler is registered for the channel "${channel}".` }
    try {
      return { value: await handler(from, ...(args as never)) }
    } catch (error) {
      return { error: error instanceof Error ? error.message : String(error) }
    }
  }
}
