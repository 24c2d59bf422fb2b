/** Lies beside the page images: what the converter knew of them when it wrote them, so that nobody reads them again. */
export const PICTURE_FACTS_FILE = 'pictureFacts.json'

export interface PictureFacts {
  width: number
  height: number
  /** The MD5 digests of the page image and of its thumbnail. */
  digest: string
  thumbDigest?: string
}
