import { expect, it } from 'vitest'
import { textLines } from './textLines.ts'

it('gathers words to lines, and parts columns and lines that follow closely', () => {
  const word = (word: string, x: number, y: number) => ({ word, x, y, w: 0.1, h: 0.02 })
  const lines = textLines([
    word('Two ', 0.1, 0.1),
    word('words ', 0.21, 0.102),
    word('beside', 0.6, 0.1),
    word('below\n', 0.1, 0.13),
    word('more', 0.21, 0.13),
    { word: 'nowhere' }
  ])
  expect(lines.map(({ text }) => text)).toEqual(['Two words', 'beside', 'below', 'more'])
  expect(lines[0].x + lines[0].width).toBeCloseTo(0.31)
})
