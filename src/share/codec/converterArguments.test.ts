import { expect, test } from 'vitest'
import { paramsDeCode, paramsEnCode } from './converterArguments.ts'

test.each(['-GSecret word', '', '-Gäöü ß', '-F/home/Ночь/книга 本.pdf'])(
  '"%s" comes back from its encoded form',
  (text) => {
    expect(paramsDeCode(paramsEnCode(text))).toBe(text)
  }
)

test('two characters take four Base64 characters', () => {
  expect(paramsEnCode('-a')).toMatch(/^[A-Za-z0-9+/]{3}=$/)
})
