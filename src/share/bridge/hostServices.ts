/** The services that the bridge publishes into every window, under these global names. */
import type {
  Arguments,
  MessageName,
  NotificationName,
  Payload,
  Reply,
  RequestName
} from '../communicationTypes/messageTypes.ts'
import type { HostFileSystem } from './hostFileSystem.ts'

type Listener<Name extends NotificationName> = (event: unknown, payload: Payload<Name>) => void

export interface HostChannels {
  /** Resolves with the main process's reply; fails when the channel has no handler or the handler fails. */
  request<Name extends RequestName>(channel: Name, ...args: Arguments<Name>): Promise<Reply<Name>>
  send<Name extends MessageName>(channel: Name, ...args: Arguments<Name>): void
  subscribe<Name extends NotificationName>(channel: Name, callback: Listener<Name>): void
  subscribeOnce<Name extends NotificationName>(channel: Name, callback: Listener<Name>): void
  unsubscribeAll(channel: NotificationName): void
}

interface ParsedPath {
  root: string
  dir: string
  base: string
  ext: string
  name: string
}

/** Path arithmetic with "/" between the names, on every system. */
interface HostPath {
  basename(path: string, extension?: string): string
  dirname(path: string): string
  extname(path: string): string
  join(...parts: string[]): string
  resolve(...parts: string[]): string
  isAbsolute(path: string): boolean
  normalize(path: string): string
  format(parts: Partial<ParsedPath>): string
  parse(path: string): ParsedPath
}

interface HostClipboard {
  writeText(text: string): void
}

interface HostShell {
  openExternal(address: string): Promise<void>
  /** Resolves with an empty text, or with what went wrong. */
  openPath(path: string): Promise<string>
}

/** Both fail when nothing exists at the path. */
export interface HostFileTests {
  isFileSync(path: string): boolean
  isDirectorySync(path: string): boolean
}

interface HostFileApi {
  /** The place on disk of a file that was dropped or chosen in the page. */
  getFilePath(file: File): { path: string }
  /** The files at these places, as if the user had chosen them: a form posts them straight from the disk. */
  openFiles(places: string[]): Promise<File[]>
}

export interface HostServices {
  hostChannels: HostChannels
  api: Record<string, never>
  _fs: HostFileSystem
  _path: HostPath
  _clipboard: HostClipboard
  _shell: HostShell
  __fs: HostFileTests
  hostFileApi: HostFileApi
}
