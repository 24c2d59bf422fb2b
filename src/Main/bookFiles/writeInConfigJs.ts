import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { BookLoadingConfig } from '@share/book/BookLoadingConfig.ts'
import { bookProductName } from '@share/tools/env.ts'
import { named, replaceFile } from '../utils/index.ts'
import { startEncode } from './bookConfigText.ts'

/** In the order in which viewers find them. */
const BLOCKS = [
  'language',
  'leafcast_pages',
  'ols',
  'bmtConfig',
  'staticAd',
  'videoList',
  'slideshow',
  'zideByAudio',
  'phoneNumber',
  'bookPlugin',
  'userList',
  'search_pages',
  'downloadconfig',
  'pages_information',
  'loadingConfig'
] as const satisfies (keyof BookConfigProto)[]

export const configScript = (blocks: object) => `var htmlConfig = ${JSON.stringify(blocks)}`

/** Writes a book as the file that its viewer loads, and gives the blocks. The book takes on the values made for this writing. */
export async function writeInConfigJs(userConfigs: BookConfigProto, createPath: string) {
  userConfigs.bookConfig.productName = bookProductName()
  userConfigs.loadingConfig = new BookLoadingConfig(userConfigs.bookConfig)

  const written: Record<string, unknown> = { bookConfig: startEncode(userConfigs.bookConfig) }
  for (const key of BLOCKS) if (userConfigs[key]) written[key] = userConfigs[key]
  // A book that never had a character chosen carries no assistant.
  const { assistantConfig } = userConfigs
  if (assistantConfig && assistantConfig.spirit?.type !== null) written.assistantConfig = assistantConfig

  await named(
    'ERROR IN FUNCTION writeInConfigJs !',
    () => replaceFile(createPath, configScript(written)),
    'ERROR IN FUNCTION writeInConfigJs AND DETAIL:'
  )
  return written
}
