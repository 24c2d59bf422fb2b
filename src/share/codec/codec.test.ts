import { expect, test } from 'vitest'
import { decodeConfig, encodeConfig } from './configCodec.ts'
import { decodePageImage, encodedPageScript } from './encodedPage.ts'
import {
  getSinglePasswordKey,
  getUserCheckValue,
  isReaderAccount,
  isSinglePassword
} from './passwordChecks.ts'
import { dePassword, enPassword } from './projectPassword.ts'
import { toMD5 } from './md5.ts'

const randomString = '0123456789abcdef'

test('a bookConfig record survives the text that stands for it', () => {
  const record = {
    bookTitle: 'Été 图书 📖 "$&"',
    ToolBarAlpha: 0.8,
    buttonsSortXML: ['thumb', 'table'],
    empty: ''
  }
  const text = encodeConfig(record)
  expect(text).toMatch(/^[A-Za-z0-9+/]+=*$/)
  expect(decodeConfig(text)).toEqual(record)
  expect(() => decodeConfig('no config')).toThrow()
})

test('a single password is checked by its digest and its key', () => {
  const checks = {
    singlePasswordMD5: toMD5('abc'),
    singlePasswordKey: getSinglePasswordKey('abc', randomString),
    randomString
  }
  expect(checks).toMatchObject({
    singlePasswordMD5: '900150983cd24fb0d6963f7d28e17f72',
    singlePasswordKey: 'fdaceb1a6ceadb4414de0ea84d48abb2'
  })
  expect(isSinglePassword('abc', checks)).toBe(true)
  expect(isSinglePassword('abd', checks)).toBe(false)
  expect(isSinglePassword('', checks)).toBe(false)
})

test('a reader account is checked by name and password', () => {
  const value = getUserCheckValue('ann', 'pw1', randomString)
  expect(value).toBe('TenMWS71/w6zYSGhlPlx+g==41HjOONm/MTtz0EH57WWew==')
  expect(isReaderAccount('ann', 'pw1', { ann: value }, randomString)).toBe(true)
  expect(isReaderAccount('ann', 'pw2', { ann: value }, randomString)).toBe(false)
  expect(isReaderAccount('toString', 'pw1', { ann: value }, randomString)).toBe(false)
})

test('a protected page is a script that gives its image back', () => {
  const image = Uint8Array.of(0xff, 0xd8, 0xff, 0x00)
  const script = encodedPageScript('page', 1, image, randomString)
  expect(script).toBe('var page1 = "e7C/WQ=="')
  expect(decodePageImage('e7C/WQ==', randomString)).toEqual(image)
})

test.each([
  ['abc', [1, 2], 'aaaabcbc1bcbc12'],
  ['ab', [9, 0], 'abab9abab90']
])('the project file keeps %s with %j as %s', (password, digits, scrambled) => {
  expect(enPassword(password, digits)).toBe(scrambled)
  expect(dePassword(scrambled)).toBe(password)
})
