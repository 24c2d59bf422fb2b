import { safeAddress } from '@viewer/book/addresses.ts'

/** Where the multimedia editor keeps its files in a book. */
const EDITOR_FOLDER = 'files/editor/'

/** The address of a file that the editor names from its own folder. */
export function editorFile(src: string): string | null {
  const address = safeAddress(src)
  return address && !/^[a-z]+:|^\//i.test(address) ? EDITOR_FOLDER + address.replace(/^\.\//, '') : address
}
