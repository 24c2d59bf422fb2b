/** What the manifest and an installer say of each edition. Names and identifiers are those of the running program. */
import { proNameFormat, proTempDir } from '../../../src/share/tools/env.ts'

const EDITIONS = ['base', 'pro', 'corp'] as const

export type EditionWord = (typeof EDITIONS)[number]

/** The edition that a command line names. Any other word ends the command. */
export function editionNamed(word = 'base'): EditionWord {
  const edition = EDITIONS.find((known) => known === word)
  if (edition) return edition
  console.error(`There is no edition "${word}". The editions are ${EDITIONS.join(', ')}.`)
  process.exit(1)
}

/** Edition identifiers: each edition has a macOS variant. */
export type Salt = EditionWord | `${EditionWord}Mac`

export const PRODUCT_DIFF_VERSION: Record<Salt, string> = {
  base: '7.5.9',
  baseMac: '7.5.9',
  pro: '7.1.0',
  proMac: '7.1.0',
  corp: '7.11.9',
  corpMac: '7.11.9'
}

export const PRODUCT_DIFF_APP_NAME: Record<Salt, string> = {
  base: proNameFormat(false, 'base'),
  baseMac: proNameFormat(false, 'baseMac'),
  pro: proNameFormat(false, 'pro'),
  proMac: proNameFormat(false, 'proMac'),
  corp: proNameFormat(false, 'corp'),
  corpMac: proNameFormat(false, 'corpMac')
}

export const PRODUCT_DIFF_APP_ID: Record<EditionWord, string> = {
  base: proTempDir('base'),
  pro: proTempDir('pro'),
  corp: proTempDir('corp')
}

/** The program's name in its manifest and in the books it makes. */
export const packageName = (salt: Salt) => PRODUCT_DIFF_APP_NAME[salt].replace(/\s/g, '_')
