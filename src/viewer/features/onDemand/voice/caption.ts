import { safeAddress } from '@viewer/book/addresses.ts'
import { BookFiles } from '@viewer/pages/BookFiles.ts'

const files = new BookFiles()

/** What is said on a page; empty when it has no text. */
export async function caption(file: string): Promise<string> {
  const address = safeAddress(file)
  if (!address) return ''
  const bytes = await files.read(address).catch(() => null)
  return bytes ? new TextDecoder().decode(bytes).trim() : ''
}
