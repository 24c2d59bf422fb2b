/** How a window's bridge and the shell talk. Both ends read and write every message with these two functions. */

/** The function that the shell puts into a page, and the one that the bridge puts there for the shell. */
export const PAGE_TO_HOST = '__toHost'
export const HOST_TO_PAGE = '__fromHost'

/** Answered by the shell itself, never by the network: blocking requests go there. */
export const BLOCKING_ADDRESS = 'https://host.invalid/'

/** Channels that the shell serves itself. */
export type HostChannel =
  | 'host:files'
  | 'host:openExternal'
  | 'host:openPath'
  | 'host:pickedFiles'
  | 'host:resized'
  | 'host:isFrameless'
  | 'host:toggleMaximized'
  | 'host:dragStart'
  | 'host:dragMove'

export interface ToHost {
  /** Known to the bridge only: a frame inside the page can reach the same function. */
  secret: string
  /** Set when the page waits for an answer. */
  id?: number
  channel: string
  args: unknown[]
}

export type Outcome = { value?: unknown } | { error: string }

export type FromHost = { answerTo: number; outcome: Outcome } | { channel: string; payload?: unknown }

const BYTES = '$bytes'

export function encode(message: unknown): string {
  return JSON.stringify(message, function (this: Record<string, unknown>, key, value) {
    // Node's buffers have turned themselves into lists of numbers in "value".
    const original = this[key]
    return original instanceof Uint8Array ? { [BYTES]: toBase64(original) } : value
  })
}

export function decode<T>(text: string): T {
  return JSON.parse(text, (_key, value) =>
    typeof value?.[BYTES] === 'string' ? fromBase64(value[BYTES]) : value
  )
}

/** Pages have these since Chromium 140; the main process has buffers instead. */
interface Base64 {
  toBase64(): string
}
interface Base64Constructor {
  fromBase64(text: string): Uint8Array
}

const isNode = typeof Buffer !== 'undefined'

const toBase64 = (bytes: Uint8Array): string =>
  isNode
    ? Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length).toString('base64')
    : (bytes as unknown as Base64).toBase64()

const fromBase64 = (text: string): Uint8Array =>
  isNode ? Buffer.from(text, 'base64') : (Uint8Array as unknown as Base64Constructor).fromBase64(text)
