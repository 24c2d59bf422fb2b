import { expect, it } from 'vitest'
import { pageCaptions, readPageNumberRules } from './pageNumberCaption.ts'

const EXAMPLE = '1:I;2:II;3:III;4:IV;5:V;6:First Unit;7:;8-100:1+'

it.each([
  ['', 7, '7'],
  ['1-1000:{N+6};', 2, '7'],
  ['1-4:{r+1};5-1000:{N+1};', 4, 'iv'],
  ['1-4:{r+1};5-1000:{N+1};', 5, '1'],
  ['2:{R+9};', 2, 'IX'],
  ['1:Cover;2-9:A-{N+1};', 1, 'Cover'],
  ['1:Cover;2-9:A-{N+1};', 3, 'A-2'],
  ['5:Chapter 2: Methods;', 5, 'Chapter 2: Methods'],
  ['nonsense;3', 3, '3'],
  ['1-9:{r+};', 3, 'iii'],
  ['1-10:Page {R+}#', 2, 'Page II#'],
  ['1-9:{N+Cover};', 2, '2'],
  ['1-9: P {N + 6}', 1, ' P 6'],
  [EXAMPLE, 6, 'First Unit'],
  [EXAMPLE, 7, '7'],
  [EXAMPLE, 10, '3'],
  ['1-30:3001+', 30, '3030'],
  ['1:{r+99999999999}', 1, '99999999999']
])('rules "%s" call page %i "%s"', (rules, page, caption) => {
  expect(pageCaptions(rules)(page)).toBe(caption)
})

it('writes Roman numbers', () => {
  const roman = (number: number) => pageCaptions(`1:{r+${number}}`)(1)
  expect([1, 4, 9, 14, 40, 90, 400, 1994].map(roman)).toEqual([
    'i',
    'iv',
    'ix',
    'xiv',
    'xl',
    'xc',
    'cd',
    'mcmxciv'
  ])
})

it('passes over pieces that name no page', () => {
  expect(readPageNumberRules('1:Part one; two;:x;;4:b').map(({ pageNum1 }) => pageNum1)).toEqual([1, 4])
})
