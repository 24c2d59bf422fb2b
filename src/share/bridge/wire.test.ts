import { expect, test } from 'vitest'
import { decode, encode } from './wire.ts'

test.each([
  [{ title: { $bytes: '!' } }],
  [{ $$bytes: 'a', $undefined: true, price: { $: 5 } }],
  [{ $bytes: Buffer.from('picture') }],
  [{ args: ['first', undefined, null, undefined] }]
])('%j arrives as it was sent', (message) => {
  expect(decode(encode(message))).toEqual(message)
})
