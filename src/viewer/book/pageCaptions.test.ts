import { expect, it } from 'vitest'
import { pageCaptions, toRoman } from './pageCaptions.ts'

it.each([
  ['', 7, '7'],
  ['1-1000:{N+6};', 2, '7'],
  ['1-4:{r+1};5-1000:{N+1};', 4, 'iv'],
  ['1-4:{r+1};5-1000:{N+1};', 5, '1'],
  ['2:{R+9};', 2, 'IX'],
  ['1:Cover;2-9:A-{N+1};', 1, 'Cover'],
  ['1:Cover;2-9:A-{N+1};', 3, 'A-2'],
  ['nonsense;3', 3, '3']
])('rules "%s" call page %i "%s"', (rules, page, caption) => {
  expect(pageCaptions(rules)(page)).toBe(caption)
})

it('writes Roman numbers', () => {
  expect([1, 4, 9, 14, 40, 90, 400, 1994].map(toRoman)).toEqual([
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
