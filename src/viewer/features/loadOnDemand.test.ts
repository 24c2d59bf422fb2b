// @vitest-environment happy-dom
import { expect, it, onTestFinished, vi } from 'vitest'
import { loadOnDemand } from './loadOnDemand.ts'

it('gets the parts of features as soon as the line is back, however long it was away', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let isAway = true
  vi.spyOn(document.head, 'append').mockImplementation((script) => {
    queueMicrotask(() => (script as Node).dispatchEvent(new Event(isAway ? 'error' : 'load')))
  })
  const come = vi.fn()
  loadOnDemand().then(come, come)
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  expect(come).not.toHaveBeenCalled()
  isAway = false
  window.onDemandParts = {} as typeof window.onDemandParts
  dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(0)
  expect(come).toHaveBeenCalledWith(window.onDemandParts)
})
