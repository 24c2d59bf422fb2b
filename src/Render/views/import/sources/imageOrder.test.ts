import { expect, test } from 'vitest'
import { ImageItem, sortImageItems, sortImageItemsByAToZ } from './ImageItem.ts'

const sorted = (sort: typeof sortImageItems, names: string[]) =>
  sort(names.map((name) => new ImageItem(`/scans/${name}`))).map(({ imageFilename }) => imageFilename)

test.each([
  [
    ['page10.jpg', 'page2.jpg', 'cover.jpg', 'back.jpg', 'page1.jpg'],
    ['back.jpg', 'cover.jpg', 'page1.jpg', 'page2.jpg', 'page10.jpg'],
    ['back.jpg', 'cover.jpg', 'page1.jpg', 'page10.jpg', 'page2.jpg']
  ],
  [
    ['v2_page10.jpg', 'v1_page99.jpg'],
    ['v1_page99.jpg', 'v2_page10.jpg'],
    ['v1_page99.jpg', 'v2_page10.jpg']
  ],
  [
    ['a1.png', 'a1.jpg'],
    ['a1.jpg', 'a1.png'],
    ['a1.jpg', 'a1.png']
  ],
  [
    ['Photo 10.jpg', 'photo 9.jpg'],
    ['photo 9.jpg', 'Photo 10.jpg'],
    ['Photo 10.jpg', 'photo 9.jpg']
  ],
  [
    ['صفحة ١٠.jpg', 'صفحة ٢.jpg', 'صفحة ١.jpg'],
    ['صفحة ١.jpg', 'صفحة ٢.jpg', 'صفحة ١٠.jpg'],
    ['صفحة ١.jpg', 'صفحة ١٠.jpg', 'صفحة ٢.jpg']
  ]
])('%j in numeric and in alphabetical order', (names, numeric, alphabetical) => {
  expect(sorted(sortImageItems, names)).toEqual(numeric)
  expect(sorted(sortImageItemsByAToZ, names)).toEqual(alphabetical)
})
