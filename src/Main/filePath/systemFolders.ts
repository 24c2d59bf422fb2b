import type { SystemFolders } from '../../shell/index.ts'

/** What the main process needs of the desktop shell's folders. */
type Folders = Pick<SystemFolders, 'getPath' | 'setPath'>

let current: Folders | undefined

/** Called once, before anything asks for a path. */
export function useSystemFolders(folders: Folders) {
  current = folders
}

export function systemFolders(): Folders {
  if (!current) throw new Error('The system folders are not known yet.')
  return current
}
