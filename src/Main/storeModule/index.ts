export { getStoreData, setStoreData, type SettingsKey } from './settingsStore'
