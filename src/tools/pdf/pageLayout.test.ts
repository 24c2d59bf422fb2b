import { backCoverLast } from '@share/book/backCoverLast.ts'
import { expect, test } from 'vitest'
import { layOutPages, type PageShape, pagesOfRange, WHOLE_PAGE } from './pageLayout.ts'

const shape = (width: number, height: number): PageShape => ({ width, height, area: WHOLE_PAGE })
const A4 = shape(595, 842)
const SPREAD = shape(1191, 842)

/** Book pages in final order: the PDF page, and which half of it. */
function book(shapes: PageShape[], wide: string, isRightToLeft = false) {
  const pages = layOutPages(shapes, pagesOfRange('all', shapes.length), { wide, isRightToLeft })
  return backCoverLast(pages.flat(), wide)
    .map(({ page, crop }) => page + 1 + (crop.width === 1 ? '' : crop.x ? 'R' : 'L'))
    .join(' ')
}

test.each([
  ['no cutting', [A4, SPREAD], '0', false, '1 2'],
  ['auto cuts what is twice as wide as others', [A4, SPREAD, SPREAD, A4], '-1', false, '1 2L 2R 3L 3R 4'],
  ['auto leaves equal pages whole', [SPREAD, SPREAD], '-1', false, '1 2'],
  ['auto leaves landscape pages of the same paper whole', [A4, shape(842, 595)], '-1', false, '1 2'],
  ['cut 1', [SPREAD, SPREAD], '1', false, '1L 1R 2L 2R'],
  ['cut 2 begins with the back cover', [SPREAD, SPREAD], '2', false, '1R 2L 2R 1L'],
  ['cut 3 has both covers on page 1', [SPREAD, SPREAD], '3', false, '1L 2L 2R 1R'],
  ['right to left', [SPREAD, SPREAD], '1', true, '1R 1L 2R 2L'],
  ['covers keep their sides', [SPREAD, SPREAD], '2', true, '1R 2R 2L 1L']
])('%s', (_, shapes, wide, isRightToLeft, pages) => {
  expect(book(shapes, wide, isRightToLeft)).toBe(pages)
})

test('a trimmed spread is cut in the middle of what is left', () => {
  const area = { x: 0.1, y: 0.1, width: 0.8, height: 0.8 }
  const [halves] = layOutPages([{ ...SPREAD, area }], [0], { wide: '1', isRightToLeft: false })
  expect(halves.map(({ crop }) => crop)).toEqual([
    { x: 0.1, y: 0.1, width: 0.4, height: 0.8 },
    { x: 0.5, y: 0.1, width: 0.4, height: 0.8 }
  ])
})

test.each([
  ['ALL', [0, 1, 2, 3]],
  ['', [0, 1, 2, 3]],
  ['3,1-2', [2, 0, 1]],
  ['0,2,2,4-9', [1, 3]],
  ['7', []]
])('the range "%s" of four pages', (range, pages) => {
  expect(pagesOfRange(range, 4)).toEqual(pages)
})
