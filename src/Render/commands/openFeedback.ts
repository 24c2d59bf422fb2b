import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { screenshot } from '@render/commonUtils/screenshot.ts'
import { sleep } from '@render/commonUtils/sleep.ts'
import { store } from '@render/store/index.ts'

/** Opens the feedback form with a picture of the window as it is now, `delay` milliseconds after taking it. */
export async function openFeedback(delay = 0) {
  try {
    await screenshot(renderResourcePath.SCREENSHOT_PATH)
  } catch (error) {
    return console.error('The window could not be captured:', (error as Error).message)
  }
  await sleep(delay)
  store.Home.TOGGLE_FEEDBACK(true)
}
