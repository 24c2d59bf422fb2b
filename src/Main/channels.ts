import type { ShellApp } from '../shell/index.ts'

/** How a module answers the windows. */
export type Channels = Pick<ShellApp['channels'], 'handle' | 'on'>

/** For a module whose handlers last only as long as a window. */
export type RemovableChannels = ShellApp['channels']
