/** How a window's bridge and the shell talk. Both ends read and write every message with these two functions. */
import type { HostFileSystem } from './hostFileSystem.ts'

/** The function that the shell puts into a page, and the one that the bridge puts there for the shell. */
export const PAGE_TO_HOST = '__toHost'
export const HOST_TO_PAGE = '__fromHost'

/** Answered by the shell itself, never by the network: blocking requests go there. */
export const BLOCKING_ADDRESS = 'https://host.invalid/'

export interface Point {
  x: number
  y: number
}

/** Which edges follow the pointer, by their first letters; none means the whole window. */
export type Edges = '' | 'n' | 's' | 'e' | 'w' | 'ne' | 'nw' | 'se' | 'sw'

/** The operations of `HostFileSystem` that others are made of. */
export type FileOperation = Exclude<keyof HostFileSystem, `${string}Sync`> | 'readdir'

/** Channels that the shell serves itself. */
export interface HostMessages {
  'host:files'(operation: FileOperation, ...args: unknown[]): Promise<unknown>
  'host:openExternal'(address: string): Promise<void>
  'host:openPath'(place: string): Promise<string>
  /** The places of the files in a list that the page holds under this global name. */
  'host:pickedFiles'(list: string, count: number): Promise<string[]>
  /** Puts files into the file field that the page holds under this global name. */
  'host:openFiles'(field: string, places: string[]): Promise<void>
  'host:isFrameless'(): Promise<boolean>
  'host:resized'(): void
  'host:toggleMaximized'(): void
  'host:dragStart'(pointer: Point, edges: Edges): void
  'host:dragMove'(pointer: Point): void
}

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

/** What JSON can't say travels under these keys. A key of the data that begins with "$" gets a second one. */
const BYTES = '$bytes'
const NOTHING = '$undefined'

export function encode(message: unknown): string {
  return JSON.stringify(message, function (this: Record<string, unknown>, key, value) {
    // Node's buffers have turned themselves into lists of numbers in "value".
    const original = this[key]
    if (original instanceof Uint8Array) return { [BYTES]: toBase64(original) }
    if (value === undefined && Array.isArray(this)) return { [NOTHING]: true }
    return renameMarked(value, (name) => `$${name}`)
  })
}

export function decode<T>(text: string): T {
  return JSON.parse(text, (_key, value) => {
    if (value?.[NOTHING]) return undefined
    if (typeof value?.[BYTES] === 'string') return fromBase64(value[BYTES])
    return renameMarked(value, (name) => name.slice(1))
  })
}

function renameMarked(value: unknown, rename: (key: string) => string) {
  const isMarked = (key: string) => key.startsWith('$')
  if (typeof value !== 'object' || !value || Array.isArray(value) || !Object.keys(value).some(isMarked))
    return value
  return Object.fromEntries(
    Object.entries(value).map(([key, item]) => [isMarked(key) ? rename(key) : key, item])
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
