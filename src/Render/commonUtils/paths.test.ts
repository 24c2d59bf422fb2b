import { expect, test } from 'vitest'
import '@render/testing/host.ts'
import { removeFileProtocolPath, toFileProtocolPath } from './paths.ts'

test.each([
  ['C:\\Users\\me\\My Book.pdf', 'file:///C:/Users/me/My%20Book.pdf'],
  ['/Users/me/covers/a b.png', 'file:///Users/me/covers/a%20b.png'],
  ['/a/100%/é#?[1].png', 'file:///a/100%25/%C3%A9%23%3F%5B1%5D.png'],
  ['\\\\server\\books', 'file:////server/books'],
  ['https://folionix.example/a b', 'https://folionix.example/a b'],
  ['file:///a b.png', 'file:///a b.png'],
  ['file:\\\\a b.png', 'file://a b.png'],
  ['', '']
])('a page shows %s under %s', (path, address) => {
  expect(toFileProtocolPath(path)).toBe(address)
})

test.each([
  ['file:///C:/My%20Books/a.png', 'C:/My Books/a.png'],
  ['file:///home/u/a.png', '/home/u/a.png'],
  ['file:///C:/100%.png', 'C:/100%.png'],
  ['C:\\books\\a.png', 'C:/books/a.png'],
  ['', '']
])('the path behind "%s" is "%s"', (address, place) => {
  expect(removeFileProtocolPath(address)).toBe(place)
})

test.each(['/home/u/100% good? #1.pdf', '/tmp/a%20b.pdf', '/tmp/книга.pdf'])(
  '%s survives the way there and back',
  (place) => {
    expect(removeFileProtocolPath(toFileProtocolPath(place))).toBe(place)
  }
)
