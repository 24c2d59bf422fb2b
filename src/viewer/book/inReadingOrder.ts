import { element } from '../dom.ts'

const PHONE_NUMBER = /((?<!\p{Nd})[+0٠۰](?:[\s()/-]*\p{Nd}){8,})/u

/** Among words from the right, the groups of a phone number would stand in reverse. */
export const inReadingOrder = (text: string) =>
  text.split(PHONE_NUMBER).map((part, place) => (place % 2 ? element('bdi', { dir: 'ltr' }, part) : part))
