import { editionWord, proNameFormat } from '@share/tools/env.ts'

/** What the version file and the request for release notes call each edition. */
export const RELEASE_NAMES = {
  base: { member: 'standard', type: 'vuve' },
  pro: { member: 'professional', type: 'pro' },
  corp: { member: 'corporate', type: 'corp' }
} as const

export const versionMember = (salt = APP_SALT) => RELEASE_NAMES[editionWord(salt)].member
export const getPathName = (salt = APP_SALT) => RELEASE_NAMES[editionWord(salt)].type

export type VersionFile = Record<ReturnType<typeof versionMember>, { windows: { newVersion: string } }>

/** Spelled as the maker's site sends them. */
export interface ReleaseNotes {
  /** Megabytes. */
  winFileSize: string
  macFileSize: string
  /** As "2024/5/7". */
  launchTime: string
  versionNumber: string
  /** One note a line. */
  whatSNewContent: string
  imporvementsContent: string
  bugFixContent: string
}

export interface ReleaseNotesReply {
  data: { vereion: ReleaseNotes }
}

export const packageTitle = (salt = APP_SALT) => proNameFormat(false, salt).replaceAll(' ', '_')

const isForMac = (salt: string) => salt === `${editionWord(salt)}Mac`

/** The file on the download server. */
export const packageFile = (salt = APP_SALT) =>
  packageTitle(salt) + (isForMac(salt) ? '_for_Mac.dmg' : '_x64.zip')

export const installerFile = (version: string, salt = APP_SALT) =>
  isForMac(salt) ? packageFile(salt) : `${packageTitle(salt)}_${version}_x64.exe`
