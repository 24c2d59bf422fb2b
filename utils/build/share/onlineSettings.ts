import {
  ADDRESS_SETTINGS,
  FINGERPRINT_SETTING,
  UPDATE_KEY_SETTING
} from '../../../src/share/online/addresses.ts'

/** Only a build that is asked for takes them in: a setting for one `npm start` must not stay in the program. */
const isAskedFor = process.env.npm_lifecycle_event === 'build'
const names = isAskedFor ? [...Object.values(ADDRESS_SETTINGS), FINGERPRINT_SETTING, UPDATE_KEY_SETTING] : []

/** Where the built program finds the online services, unless its environment says otherwise, and whose updates it takes. */
export const ONLINE_SETTINGS = Object.fromEntries(names.map((name) => [name, process.env[name]]))
