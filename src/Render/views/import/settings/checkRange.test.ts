import { expect, test } from 'vitest'
import { checkRange, plainRange } from './checkRange.ts'

test.each([
  ['1,5-8,20', 30, ''],
  ['5-5', 30, ''],
  ['007', 30, ''],
  ['40', 30, 'pageRange.exceed'],
  ['8-3', 30, 'pageRange.exceed'],
  ['20-31', 30, 'pageRange.exceed'],
  ['999', 0, ''],
  ['0', 30, 'pageRange.exceed'],
  ['3,0-2', 0, 'pageRange.exceed'],
  ['1, 5', 30, 'pageRange.invalid'],
  ['1,2,', 30, 'pageRange.invalid'],
  ['1-2-3', 30, 'pageRange.invalid'],
  ['-3', 0, 'pageRange.invalid'],
  ['', 30, 'pageRange.empty']
])('the range "%s" of %i pages gives "%s"', (range, pageCount, objection) => {
  expect(checkRange(range, pageCount)).toBe(objection)
})

test.each(['١-٤،٧', '1-4，7', '１－４、７', '1ー4、7'])(
  'the range "%s" comes from another keyboard',
  (typed) => expect(plainRange(typed)).toBe('1-4,7')
)
