import { expect, test } from 'vitest'
import { removeFileProtocolPath, toFileProtocolPath } from './paths'

test.each([
  ['file:///C:/My%20Books/a.png', 'C:/My Books/a.png'],
  ['file:///home/u/a.png', '/home/u/a.png'],
  ['file:///C:/100%.png', 'C:/100%.png'],
  ['C:\\books\\a.png', 'C:/books/a.png'],
  ['', '']
])('the path behind "%s" is "%s"', (address, place) => {
  expect(removeFileProtocolPath(address)).toBe(place)
})

test.each(['/home/u/100% good #1.pdf', '/tmp/a%20b.pdf', '/tmp/книга.pdf'])(
  '%s survives the way there and back',
  (place) => {
    expect(removeFileProtocolPath(toFileProtocolPath(place))).toBe(place)
  }
)
