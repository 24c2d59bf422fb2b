import { decodeBase64, encodeBase64, toBytes } from './bytes.ts'
import { rc4 } from './rc4.ts'

/** Names the variable that a protected page's script sets: page5, thumb5. Pages count from 1. */
export const pageVariable = (kind: 'page' | 'thumb', pageNumber: number) => `${kind}${pageNumber}`

/** The whole script file that stands for a protected page's image. */
export const encodedPageScript = (
  kind: 'page' | 'thumb',
  pageNumber: number,
  image: Uint8Array,
  randomString: string
) => `var ${pageVariable(kind, pageNumber)} = "${encodeBase64(rc4(toBytes(randomString), image))}"`

/** The image file's bytes, from the value of that variable. */
export const decodePageImage = (encoded: string, randomString: string) =>
  rc4(toBytes(randomString), decodeBase64(encoded))
