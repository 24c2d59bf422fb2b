import type { HostFileSystem } from '@share/bridge/hostFileSystem.ts'
import type { HostFileTests } from '@share/bridge/hostServices.ts'
import type { FileOperation } from '@share/bridge/wire.ts'
import { ask, askBlocking } from './host.ts'

const waits =
  (operation: FileOperation) =>
  (...args: unknown[]) =>
    ask('host:files', operation, ...args) as Promise<never>
const blocks =
  (operation: FileOperation) =>
  (...args: unknown[]) =>
    askBlocking('host:files', operation, ...args) as never

export const files: HostFileSystem = {
  copy: waits('copy'),
  copyFile: waits('copyFile'),
  createFile: waits('createFile'),
  ensureDir: waits('ensureDir'),
  ensureDirSync: blocks('ensureDir'),
  readdirSync: blocks('readdir'),
  pathExists: waits('pathExists'),
  pathExistsSync: blocks('pathExists'),
  existsSync: blocks('pathExists'),
  writeFile: waits('writeFile'),
  writeFileSync: blocks('writeFile'),
  outputFile: waits('outputFile'),
  readFile: waits('readFile'),
  readFileSync: blocks('readFile'),
  readPart: waits('readPart'),
  stat: waits('stat'),
  statSync: blocks('stat'),
  realpath: waits('realpath'),
  rename: waits('rename'),
  remove: waits('remove'),
  removeSync: blocks('remove')
}

export const fileTests: HostFileTests = {
  isFileSync: (place) => files.statSync(place).isFile,
  isDirectorySync: (place) => files.statSync(place).isDirectory
}
