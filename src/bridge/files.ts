import type { HostFileSystem, HostFileTests } from '@share/bridge/hostServices.ts'
import { ask, askBlocking } from './host.ts'

const waits =
  (operation: string) =>
  (...args: unknown[]) =>
    ask<never>('host:files', operation, ...args)
const blocks =
  (operation: string) =>
  (...args: unknown[]) =>
    askBlocking<never>('host:files', operation, ...args)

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
  rename: waits('rename'),
  remove: waits('remove'),
  removeSync: blocks('remove')
}

export const fileTests: HostFileTests = {
  isFileSync: (place) => files.statSync(place).isFile,
  isDirectorySync: (place) => files.statSync(place).isDirectory
}
