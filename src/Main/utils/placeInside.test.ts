import path from 'node:path'
import { expect, test } from 'vitest'
import { placeInside } from './placeInside.ts'

const book = path.resolve('/books/a')

test.each(['files/1.jpg', './files/1.jpg', 'files/../1.jpg', '..hidden/1.jpg'])(
  '%s lies in the book',
  (name) => {
    expect(placeInside(book, name)).toBe(path.join(book, name))
  }
)

test.each([
  ...['../b/1.jpg', 'files/../../b', '/etc/passwd', '/books/a/1.jpg', '..', '.', '', 'files/\0.jpg'],
  ...['https://stranger.invalid/1.jpg', 'http:stranger.invalid/1.jpg', String.raw`\\stranger.invalid\1.jpg`]
])('"%s" does not', (name) => {
  expect(placeInside(book, name)).toBeUndefined()
})
