import { expect, it } from 'vitest'
import { limit } from './limit.ts'

it('never runs more jobs than allowed, and goes on after a failure', async () => {
  const run = limit(2)
  let running = 0
  let most = 0
  const job = (fails: boolean) => async () => {
    most = Math.max(most, ++running)
    await new Promise((resolve) => setTimeout(resolve, 1))
    running--
    if (fails) throw new Error('failed')
    return 'done'
  }
  const results = await Promise.allSettled([true, false, false, true, false].map((fails) => run(job(fails))))
  expect(results.map(({ status }) => status)).toEqual([
    'rejected',
    'fulfilled',
    'fulfilled',
    'rejected',
    'fulfilled'
  ])
  expect(most).toBe(2)
})
