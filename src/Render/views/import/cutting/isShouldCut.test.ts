import { expect, test } from 'vitest'
import { isShouldCut, PDFPageWHClass } from './isShouldCut.ts'

test.each<[string, boolean, ...[number, number][]]>([
  ['an A4 page', false, [595.28, 841.89]],
  ['an A4 spread', true, [1190.55, 841.89]],
  ['a landscape A4 page, two A5 halves', true, [841.89, 595.28]],
  ['a US Letter spread', false, [1224, 792]],
  ['a 16:9 slide', false, [960, 540]],
  ['a page twice as wide as high', true, [1000, 500]],
  ['a 4:3 slide', false, [1024, 768]],
  ['a ratio seen exactly 50 times', false, [1333, 500]],
  ['a square', false, [600, 600]],
  ['a single cover before spreads', false, [1190.55, 841.89], [595.28, 841.89]],
  ['two spreads', true, [1190.55, 841.89], [1190.55, 841.89]]
])('%s: %s', (_name, expected, ...pages) => {
  expect(isShouldCut(pages.map(([w, h]) => new PDFPageWHClass(w, h)))).toBe(expected)
})
