/** How a window's bridge and the shell talk. Both ends read and write every message with these two functions. */

/** The function that the shell puts into a page, and the one that the bridge puts there for the shell. */
export const PAGE_TO_HOST = '__toHost'
export const HOST_TO_PAGE = '__fromHost'

/** Answered by the shell itself, never by the network: blocking requests go there. */
export const BLOCKING_ADDRESS = 'https://host.invalid/'

/** Channels that the shell serves itself. */
export type HostChannel =
  'host:files' | 'host:openExternal' | 'host:openPath' | 'host:pickedFiles' | 'host:resized'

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
  return JSON.stringify(message, (_key, value) =>
    value instanceof Uint8Array ? { [BYTES]: toBase64(value) } : value
  )
}

export function decode<T>(text: string): T {
  return JSON.parse(text, (_key, value) =>
    typeof value?.[BYTES] === 'string' ? fromBase64(value[BYTES]) : value
  )
}

const CHUNK = 0x8000

function toBase64(bytes: Uint8Array): string {
  let text = ''
  for (let start = 0; start < bytes.length; start += CHUNK) {
    text += String.fromCharCode(...bytes.subarray(start, start + CHUNK))
  }
  return btoa(text)
}

function fromBase64(text: string): Uint8Array {
  const binary = atob(text)
  const bytes = new Uint8Array(binary.length)
  for (let i = 0; i < binary.length; i++) bytes[i] = binary.charCodeAt(i)
  return bytes
}
