export type EditionWord = 'base' | 'pro' | 'corp'

/** Edition identifiers: each edition has a macOS variant. */
export type Salt = 'base' | 'baseMac' | 'pro' | 'proMac' | 'corp' | 'corpMac'

export const PRODUCT_DIFF_VERSION: Record<Salt, string> = {
  base: '7.5.9',
  baseMac: '7.5.9',
  pro: '7.1.0',
  proMac: '7.1.0',
  corp: '7.11.9',
  corpMac: '7.11.9'
}

export const PRODUCT_DIFF_APP_ID: Record<EditionWord, string> = {
  base: 'com.brightmoss.newfolionix',
  pro: 'com.brightmoss.newfolionixpro',
  corp: 'com.brightmoss.newfolionixcorp'
}

export const PRODUCT_DIFF_APP_NAME: Record<Salt, string> = {
  base: 'Folionix',
  baseMac: 'Folionix',
  pro: 'Folionix Pro',
  proMac: 'Folionix Pro',
  corp: 'Folionix Corp',
  corpMac: 'Folionix Corp'
}

/** The program's name in its manifest and in the books it makes. */
export const packageName = (salt: Salt) => PRODUCT_DIFF_APP_NAME[salt].replace(/\s/g, '_')

export const PRODUCT_DIFF_APP_FILE_EXT: Record<EditionWord, string> = {
  base: 'vdpk',
  pro: 'vdpk',
  corp: 'vdpk'
}
