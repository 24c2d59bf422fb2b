import { expect, it } from 'vitest'
import { breakLines } from './breakLines.ts'
import { fontOf } from './drawItem.ts'

it.each([
  ['one two three', ['one two', 'three']],
  ['one\n\ntwo', ['one', '', 'two']],
  ['a incomprehensible b', ['a', 'incompre', 'hensible', 'b']],
  ['翻开这本书的第一页', ['翻开这本书的第一', '页']],
  // "Flower", "beautiful".
  ['ดอกไม้สวยงาม', ['ดอกไม้', 'สวยงาม']],
  ['ไป (มา) ไป', ['ไป (มา)', 'ไป']],
  ['かきくけか\u3099きか\u3099く', ['かきくけか\u3099き', 'か\u3099く']],
  ['👩‍🚀👍🏽é', ['👩‍🚀', '👍🏽é']]
])('breaks "%s"', (text, lines) => {
  expect(breakLines(text, 8, (line) => line.length).map((line) => line.text)).toEqual(lines)
})

it.each([
  ['one', 'ltr'],
  ['«1» مرحبا, world', 'rtl'],
  ['Word שלום', 'ltr'],
  ['(שלום)', 'rtl'],
  ['12:30', 'ltr']
])('writes "%s" %s, also where a line begins with another word', (text, direction) => {
  const lines = breakLines(`one\n${text}`, 6, (line) => line.length)
  expect(new Set(lines.slice(1).map((line) => line.direction))).toEqual(new Set([direction]))
})

it.each([
  [{ size: 20 }, '20px sans-serif'],
  [{ size: 20, font: 'serif', isBold: true, isItalic: true }, 'italic bold 20px serif'],
  [{ size: 20, font: 'Source Sans 3' }, '20px "Source Sans 3", sans-serif']
])('names the font of %o so that a canvas takes it', (letters, font) => {
  expect(fontOf(letters)).toBe(font)
})
