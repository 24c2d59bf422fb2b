import type { BookConfig } from '@share/book/BookConfig.ts'

/** On its reader's own disk a book has no address that others could open, so it offers none. */
export function hideSharing(bookConfig: BookConfig) {
  bookConfig.ShareButtonVisible = bookConfig.WeChatShareButtonVisible = false
  // A mail in its author's own words may name the place of the book on the web instead.
  const { btnShareWithEmailSubject: subject, btnShareWithEmailBody: body } = bookConfig
  if (!body || /\{(link|thumb)\}/.test(`${subject} ${body}`)) bookConfig.EmailButtonVisible = false
}
