import type { BookConfigProto } from '@share/book/BookConfigProto'
import type { Decoders } from './deString'

/** What a book's classic scripts leave for one another. */
declare global {
  interface Window {
    /** Set by config.js. `bookConfig` is an encoded text until deString.js has read it. */
    htmlConfig?: Omit<Partial<BookConfigProto>, 'bookConfig'> & { bookConfig?: unknown }
    deString?: Decoders
  }
}
