import { readdirSync } from 'node:fs'
import path from 'node:path'
import { FsUtils } from '../utils/index.ts'

export class File {
  readonly type = 'file'

  /** Without a resource the file starts empty. */
  constructor(
    readonly name: string,
    readonly resource?: string,
    readonly suffix = ''
  ) {}
}

export class Folder {
  readonly type = 'folder'
  readonly children: Entry[]

  /** Takes a copy of the children, so that additions never reach the list they came from. */
  constructor(
    readonly name: string,
    children: Entry[] = [],
    readonly resource?: string
  ) {
    this.children = structuredClone(children)
  }
}

type Entry = File | Folder

const isFolder = (entry: Entry): entry is Folder => entry.type === 'folder'

/** Makes the entries one after the other; a failure ends it and leaves what was made. */
export async function createFolderStructure(baseFolder: string, entries: Entry[]) {
  for (const entry of entries) {
    if (isFolder(entry)) await createFolder(path.join(baseFolder, entry.name), entry)
    else await createFile(baseFolder, entry)
  }
}

async function createFolder(place: string, { resource, children }: Folder) {
  await FsUtils.ENSURE_DIR(place)
  if (resource) await FsUtils.COPY_FILE(resource, place)
  await createFolderStructure(place, children)
}

async function createFile(folder: string, { name, suffix, resource }: File) {
  if (!resource) {
    await FsUtils.CREATE_FILE(path.join(folder, suffix ? `${name}.${suffix}` : name))
    return
  }
  const fileName = name && suffix ? `${name}.${suffix}` : path.basename(resource)
  await FsUtils.COPY_FILE(resource, path.join(folder, fileName))
}

/** A folder on disk as entries. */
export function readDirRecursive(dir: string): Entry[] {
  return readdirSync(dir, { withFileTypes: true }).map((entry) => {
    const place = path.join(dir, entry.name)
    return entry.isDirectory() ? new Folder(entry.name, readDirRecursive(place)) : new File(entry.name, place)
  })
}
