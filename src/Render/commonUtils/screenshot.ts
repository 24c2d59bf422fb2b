import { askMain } from './askMain.ts'

/** Saves a picture of the whole window and resolves with its path. */
export function screenshot(savePath: string) {
  return askMain('CAPTURE_PAGE', savePath, {
    x: 0,
    y: 0,
    width: window.innerWidth,
    height: window.innerHeight
  })
}
