import { decodeBase64, encodeBase64, toBytes } from './bytes.ts'
import { rc4 } from './rc4.ts'

type PictureKind = 'page' | 'thumb'

/** A picture of the open book that its protected preview shows. Pages that look the same share one. */
export interface PreviewedPicture {
  /** Both are places in the book. */
  picture: string
  script: string
  pages: [kind: PictureKind, pageNumber: number][]
}

/** Names the variable that a protected page's script sets: page5, thumb5. Pages count from 1. */
export const pageVariable = (kind: PictureKind, pageNumber: number) => `${kind}${pageNumber}`

/** The whole script file that stands for a protected page's image. */
export const encodedPageScript = (
  kind: PictureKind,
  pageNumber: number,
  image: Uint8Array,
  randomString: string
) => `var ${pageVariable(kind, pageNumber)} = "${encodeBase64(rc4(toBytes(randomString), image))}"`

/** The image file's bytes, from the value of that variable. */
export const decodePageImage = (encoded: string, randomString: string) =>
  rc4(toBytes(randomString), decodeBase64(encoded))
