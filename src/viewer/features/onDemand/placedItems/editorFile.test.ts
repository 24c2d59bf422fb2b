import { expect, it } from 'vitest'
import { editorFile } from './editorFile.ts'

it('finds the files of the editor, and no others on the disk', () => {
  expect(editorFile('./files/extfile/a.png')).toBe('files/editor/files/extfile/a.png')
  expect(editorFile('https://example.com/a.png')).toBe('https://example.com/a.png')
  expect(editorFile('file:///etc/passwd')).toBeNull()
})
