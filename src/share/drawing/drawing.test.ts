import { expect, it } from 'vitest'
import { breakLines } from './breakLines.ts'
import { fontOf } from './drawItem.ts'

it.each([
  ['one two three', ['one two', 'three']],
  ['one\n\ntwo', ['one', '', 'two']],
  ['a incomprehensible b', ['a', 'incompre', 'hensible', 'b']],
  ['翻开这本书的第一页', ['翻开这本书的第一', '页']]
])('breaks "%s"', (text, lines) => {
  expect(breakLines(text, 8, (line) => line.length)).toEqual(lines)
})

it.each([
  [{ size: 20 }, '20px sans-serif'],
  [{ size: 20, font: 'serif', isBold: true, isItalic: true }, 'italic bold 20px serif'],
  [{ size: 20, font: 'Source Sans 3' }, '20px "Source Sans 3", sans-serif']
])('names the font of %o so that a canvas takes it', (letters, font) => {
  expect(fontOf(letters)).toBe(font)
})
