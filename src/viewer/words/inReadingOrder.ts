import { DATE } from '@share/misc/addresses.ts'
import { element } from '../dom.ts'

/** Also the bracket before "(0221) 555017", but none around the whole. */
const BEGINNING = String.raw`(?:\((?=\+?\p{Nd}+\)))?[+0٠۰]`
/** Not the bracket of "0800 123 45 67 (24/7)". */
const BETWEEN = String.raw`(?:[ \u00a0)/-]|\((?=\p{Nd}+\)))`
/** With the sign before it, and no part of a date. Behind a wider blank, a table's next cell begins. */
const PHONE_NUMBER = new RegExp(
  String.raw`(^|\P{Nd}[/-]|[^\p{Nd}/-])(?!${DATE})(${BEGINNING}(?:${BETWEEN}*\p{Nd}){8,})`,
  'u'
)

/** Among words from the right, the groups of a phone number would stand in reverse. */
export const inReadingOrder = (text: string) =>
  text
    .split(PHONE_NUMBER)
    .map((part, place) => (place % 3 === 2 ? element('bdi', { dir: 'ltr' }, part) : part))
