import { encodeBase64, toBytes } from './bytes.ts'
import { toMD5 } from './md5.ts'

const OWNER_MARK = 'folio-owner-1'

/** Ties a book's notice and key to its pages: Base64 of the digest of all of them. */
export const getBookOwnerInfo = (
  largePageWidth: number | string,
  largePageHeight: number | string,
  totalPageCount: number | string,
  Copyright: string,
  keyForPageTest: string
) =>
  encodeBase64(
    toBytes(
      toMD5(`${largePageWidth}${largePageHeight}${totalPageCount}${Copyright}${keyForPageTest}${OWNER_MARK}`)
    )
  )
