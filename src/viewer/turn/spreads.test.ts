import { describe, expect, it } from 'vitest'
import { balanceOf, buildSpreads, pagesOf, spreadOfPage } from './spreads.ts'

const rules = { pageCount: 5, twoPages: true, coverAlone: true, isMirrored: false }
const sides = (changed: Partial<typeof rules>) =>
  buildSpreads({ ...rules, ...changed }).map(({ left, right }) => `${left}|${right}`)

describe('buildSpreads', () => {
  it.each([
    ['cover alone', {}, ['0|1', '2|3', '4|5']],
    ['cover and back alone', { pageCount: 4 }, ['0|1', '2|3', '4|0']],
    ['open from the start', { coverAlone: false }, ['1|2', '3|4', '5|0']],
    ['right to left', { isMirrored: true }, ['1|0', '3|2', '5|4']],
    ['right to left, back alone', { isMirrored: true, pageCount: 4 }, ['1|0', '3|2', '0|4']],
    ['one page', { twoPages: false, pageCount: 2 }, ['0|1', '0|2']],
    ['a single leaf', { pageCount: 1 }, ['0|1']],
    ['an empty book', { pageCount: 0 }, []]
  ])('%s', (_, changed, expected) => expect(sides(changed)).toEqual(expected))
})

it('finds a page in its spread, whichever side it is on', () => {
  const spreads = buildSpreads({ ...rules, isMirrored: true })
  expect([1, 2, 3, 5, 99].map((page) => spreadOfPage(spreads, page))).toEqual([0, 1, 1, 2, 0])
  expect(pagesOf(spreads[1])).toEqual([2, 3])
  expect(spreads.map(balanceOf)).toEqual([1, 0, 0])
})
