// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { sent } from '@render/testing/host.ts'
import { press } from '@render/testing/page.ts'
import { mayCancelUpload, noteWork } from './output/runningWork.ts'
import { closeFromHome, closeWindow } from './windowControls.ts'

const hasEnded = () => sent.some(([channel]) => channel === 'CLOSE_WINDOW')

test.each([
  ['the workspace', closeWindow],
  ['the home page', closeFromHome]
])(
  'closing %s asks once before it cancels an upload, and waits until the service knows',
  async (_, close) => {
    sent.length = 0
    const upload = Promise.withResolvers<void>()
    const cancel = vi.fn()
    let isPaused = false
    const pause = () => {
      isPaused = true
      return () => (isPaused = false)
    }
    const isWanted = () => !cancel.mock.calls.length
    void noteWork(upload.promise, { isWanted, mayCancel: mayCancelUpload, cancel, pause })

    async function closeWith(answer: string) {
      const closings = [close(), close()]
      await vi.waitUntil(() => document.body.textContent.includes('Cancel uploading?'), 60_000)
      expect(isPaused).toBe(true)
      await press(answer)
      return closings[0]
    }
    await closeWith('No')
    expect([cancel.mock.calls.length, isPaused]).toEqual([0, false])

    const closing = closeWith('Yes')
    await vi.waitUntil(() => cancel.mock.calls.length, 60_000)
    expect(hasEnded()).toBe(false)
    upload.resolve()
    await closing
    expect(hasEnded()).toBe(true)
  }
)
