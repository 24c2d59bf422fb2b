import type { Viewer } from '../Viewer.ts'
import { isReaderBusy } from './isReaderBusy.ts'

/** However short the author's pause, in milliseconds, a page has to be seen. */
const LEAST_PAUSE = 500

/**
 * Turns on after a pause. A reader who is busy with the page when it ends has all of it again once he is done. Returns
 * what cancels it.
 */
export function afterPause(viewer: Viewer, pause: number, turnOn: () => void): () => void {
  let timer = 0
  const wait = () => {
    timer = window.setTimeout(
      () => (isReaderBusy(viewer) ? holdOn() : turnOn()),
      Math.max(LEAST_PAUSE, pause)
    )
  }
  const holdOn = () => {
    timer = window.setTimeout(() => (isReaderBusy(viewer) ? holdOn() : wait()), LEAST_PAUSE)
  }
  wait()
  return () => clearTimeout(timer)
}
