import { expect, it } from 'vitest'
import { breakLines } from './drawItem.ts'
import { editorFile } from './editorFile.ts'

it.each([
  ['one two three', ['one two', 'three']],
  ['one\n\ntwo', ['one', '', 'two']],
  ['a incomprehensible b', ['a', 'incompre', 'hensible', 'b']],
  ['翻开这本书的第一页', ['翻开这本书的第一', '页']]
])('breaks "%s"', (text, lines) => {
  expect(breakLines(text, 8, (line) => line.length)).toEqual(lines)
})

it('finds the files of the editor, and no others on the disk', () => {
  expect(editorFile('./files/extfile/a.png')).toBe('files/editor/files/extfile/a.png')
  expect(editorFile('https://example.com/a.png')).toBe('https://example.com/a.png')
  expect(editorFile('file:///etc/passwd')).toBeNull()
})
