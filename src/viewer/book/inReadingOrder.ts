import { element } from '../dom.ts'

/** With the sign before it, which is no digit. Behind a wider blank, a table's next cell begins. */
const PHONE_NUMBER = /(^|\P{Nd})([+0٠۰](?:[ \u00a0()/-]*\p{Nd}){8,})/u

/** Among words from the right, the groups of a phone number would stand in reverse. */
export const inReadingOrder = (text: string) =>
  text
    .split(PHONE_NUMBER)
    .map((part, place) => (place % 3 === 2 ? element('bdi', { dir: 'ltr' }, part) : part))
