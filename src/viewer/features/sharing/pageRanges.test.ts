import { plainDigits } from '@share/tools/plainDigits.ts'
import { expect, it } from 'vitest'
import { readPageRanges } from './pageRanges.ts'

const captions = ['i', 'ii', 'a-1', '1', '2', '3', '4', 'カバー']
const pageOf = (caption: string) => captions.indexOf(caption) + 1 || null

it.each([
  ['1,3-4', [4, 6, 7]],
  [' II - 2 ; i', [2, 3, 4, 5, 1]],
  ['1\u060c3-4', [4, 6, 7]],
  ['4-2', [7, 6, 5]],
  ['3～4、1ー2', [6, 7, 4, 5]],
  ['カバー-4', [8, 7]],
  ['1-3,2', [4, 5, 6]],
  ['3-99, 98-99', [6, 7, 8]],
  ['A-1', [3]],
  ['9, 3-, x-1, ', []],
  ['', []]
])('reads the pages of "%s"', (typed, pages) => {
  expect(readPageRanges(typed, pageOf, captions.length)).toEqual(pages)
})

it('reads the digits of other keyboards', () => expect(plainDigits('٠٩ ۴۷ ２９ ii')).toBe('09 47 29 ii'))
