import { chmodSync, lstatSync, mkdirSync } from 'node:fs'
import path from 'node:path'
import { FilePathClass } from './FilePathClass.ts'
import { systemFolders } from './systemFolders.ts'

/**
 * The users of a Linux machine share its temporary folder. Where another one's working folder already lies, this
 * user's goes below the own home.
 */
export function useOwnTempFolder(user = process.getuid?.()) {
  const owner = lstatSync(new FilePathClass().T_BASE_PATH, { throwIfNoEntry: false })?.uid
  if (user !== undefined && owner !== undefined && owner !== user) {
    systemFolders().setPath('temp', path.join(systemFolders().getPath('home'), '.cache'))
  }
  keepOthersOut(new FilePathClass().T_BASE_PATH)
}

/** Nobody else may read the open book, nor the passwords of its readers. */
export function keepOthersOut(folder: string) {
  try {
    mkdirSync(folder, { recursive: true })
    chmodSync(folder, 0o700)
  } catch {
    // Some disks know no owners.
  }
}
