import { expect, test } from 'vitest'
import { checkWindowSize } from './checkWindowSize.ts'

const stored = { full: false, width: 1200, height: 700, x: 100, y: 50 }
const size = { width: 1200, height: 700 }

test.each([
  ['nothing stored', undefined, {}, true],
  ['closed maximised', { ...stored, full: true }, {}, true],
  ['no word on maximised', { ...stored, full: undefined }, {}, true],
  ['closed restored', stored, { ...size, x: 100, y: 50 }, false],
  ['far to the right', { ...stored, x: 700 }, size, false],
  ['at half the width', { ...stored, x: 600 }, { ...size, x: 600, y: 50 }, false],
  ['above the screen', { ...stored, y: -20 }, { ...size, x: 100, y: 0 }, false],
  [
    'unreadable sizes',
    { full: false, width: 'abc', height: 0 },
    { width: 800, height: 550, x: 0, y: 0 },
    false
  ]
])('a window with %s', (_case, bounds, config, isMaximize) => {
  expect(checkWindowSize(bounds)).toEqual({ config, isMaximize })
})
