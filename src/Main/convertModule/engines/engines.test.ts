import { expect, test } from 'vitest'
import { loggableArgs, matchProgress } from './converterRun.ts'
import { countThreads } from './innerLibrary.ts'

test.each([
  ['process:50', 50],
  ['reading\nprocess:12.5\nprocess:13', 12.5],
  ['process:5.0', 5],
  ['process:5', null],
  ['processing', null]
])('the output %j means %s percent', (chunk, progress) => {
  expect(matchProgress(chunk)).toBe(progress)
})

test.each([
  [100, 4000, 8, 6],
  [100, 1000, 4, 2],
  [100, 300, 8, 1],
  [0, 4000, 6, 3],
  [0, 4000, 5, 2],
  [1e-6, 4000, 4, 4]
])('a PDF of %d MB with %d MB free on %d cores takes %d threads', (size, free, cores, threads) => {
  expect(countThreads(size * 1024 ** 2, free * 1024 ** 2, cores)).toBe(threads)
})

test('the log never shows a PDF password', () => {
  expect(loggableArgs(['-F', 'a.pdf', '-G', 'sesame', '-R', 'all'])).toBe('-F a.pdf -G -R all')
})
