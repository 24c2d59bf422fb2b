import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import type { StoreKey, WindowBoundsKey } from '@share/settings/settingsStoreTypes.ts'
import { STATIC_FILE } from '../filePath/index.ts'
import { logger } from '../logger/index.ts'

type SettingsKey = StoreKey | WindowBoundsKey

type Settings = Record<string, unknown>

/** What is stored under the key, or undefined. */
export function getStoreData<T = unknown>(key: SettingsKey): T | undefined {
  const [name, field] = splitKey(key)
  const value = readSettings()[name]
  return (field === undefined ? value : asRecord(value)[field]) as T | undefined
}

/** The value is on disk when the call returns. */
export function setStoreData(key: SettingsKey, value: unknown) {
  const [name, field] = splitKey(key)
  const settings = readSettings()
  settings[name] = field === undefined ? value : { ...asRecord(settings[name]), [field]: value }
  writeSettings(settings)
}

function splitKey(key: string): [string, string?] {
  const dot = key.indexOf('.')
  return dot < 0 ? [key] : [key.slice(0, dot), key.slice(dot + 1)]
}

const asRecord = (value: unknown) => (typeof value === 'object' && value !== null ? (value as Settings) : {})

function readSettings(): Settings {
  const file = STATIC_FILE().SETTINGS_JSON
  let text: string
  try {
    text = readFileSync(file, 'utf8')
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return {}
    throw error
  }
  try {
    return asRecord(JSON.parse(text))
  } catch {
    // The program must start all the same; the file is kept for whoever wants to save something from it.
    logger.error(`The settings in ${file} are damaged and start anew.`)
    renameSync(file, `${file}.damaged`)
    return {}
  }
}

function writeSettings(settings: Settings) {
  const file = STATIC_FILE().SETTINGS_JSON
  mkdirSync(path.dirname(file), { recursive: true })
  const fresh = `${file}.new`
  writeFileSync(fresh, JSON.stringify(settings, null, 2), { mode: 0o600, flush: true })
  renameSync(fresh, file)
}
