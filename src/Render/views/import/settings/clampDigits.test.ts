import { expect, test } from 'vitest'
import { clampDigits } from './clampDigits.ts'

test.each([
  ['', '85'],
  ['7', '85'],
  ['92', '92'],
  ['120', '100'],
  ['9a', '']
])('"%s" between 85 and 100 becomes "%s"', (typed, expected) => {
  expect(clampDigits(typed, 85, 100)).toBe(expected)
})
