import { expect, test } from 'vitest'
import { formatMessage } from './message.ts'

test.each([
  ['at most {length} pages', { length: 1000 }, 'at most 1000 pages'],
  ["the macro {'title'}", {}, 'the macro {title}'],
  ["an {'@'} and a plain @ | 100% %BR%", {}, 'an @ and a plain @ | 100% %BR%'],
  ['{A}N+1{V}', { A: '{', V: '}' }, '{N+1}'],
  ['{missing} stays', {}, '{missing} stays']
])('%s', (text, args, shown) => {
  expect(formatMessage(text, args as Record<string, string>)).toBe(shown)
})
