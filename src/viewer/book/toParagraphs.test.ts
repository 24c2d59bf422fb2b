import { expect, it } from 'vitest'
import { toParagraphs } from './toParagraphs.ts'

it('joins lines to paragraphs and mends parted words', () => {
  const page =
    'A title\n\nThe first line of a para-\ngraph that goes on over\nthree lines.\nThen another one begins.\n'
  expect(toParagraphs(page)).toEqual([
    'A title',
    'The first line of a paragraph that goes on over three lines.',
    'Then another one begins.'
  ])
  expect(toParagraphs('')).toEqual([])
})
