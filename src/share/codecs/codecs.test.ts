import { expect, test } from 'vitest'
import { paramsDeCode, paramsEnCode } from './converterArguments'
import { rc4Transform } from './rc4'

test('the cipher gives the published test vectors', () => {
  const hex = (text: string) => Buffer.from(text, 'latin1').toString('hex')
  expect(hex(rc4Transform('Plaintext', 'Key'))).toBe('bbf316e8d940af0ad3')
  expect(hex(rc4Transform('pedia', 'Wiki'))).toBe('1021bf0420')
})

test.each(['-GSecret word', '', '-Gäöü ß', '-F/home/Ночь/книга 本.pdf'])(
  '"%s" comes back from its encoded form',
  (text) => {
    expect(paramsDeCode(paramsEnCode(text))).toBe(text)
  }
)

test('two characters take four Base64 characters', () => {
  expect(paramsEnCode('-a')).toMatch(/^[A-Za-z0-9+/]{3}=$/)
})
