import { expect, it } from 'vitest'
import { homePageOf } from './homePage.ts'

it.each([
  ['%5%', 5],
  [' %1% ', 1],
  ['%first page%', 1],
  ['example.com/%5%', 0],
  ['', 0]
])('the home address "%s" leads to page %i', (address, page) => {
  expect(homePageOf(address)).toBe(page)
})
