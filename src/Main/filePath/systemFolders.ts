export type SystemFolderName =
  'temp' | 'userData' | 'appData' | 'home' | 'desktop' | 'documents' | 'downloads'

/** The part of the desktop shell that knows the system's folders. */
export interface SystemFolders {
  getPath(name: SystemFolderName): string
  setPath(name: 'temp' | 'userData', dir: string): void
}

let current: SystemFolders | undefined

/** Called once, before anything asks for a path. */
export function useSystemFolders(folders: SystemFolders) {
  current = folders
}

export function systemFolders(): SystemFolders {
  if (!current) throw new Error('The system folders are not known yet.')
  return current
}
