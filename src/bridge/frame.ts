/** Runs before every page in a frame from another place. Those are books, which come from anywhere. */
import { dropBrowserHabits } from './browserHabits.ts'

dropBrowserHabits()

// In an app window the browser leaves this to the page, although its hint names the key.
window.addEventListener(
  'keydown',
  ({ key }) => key === 'Escape' && document.fullscreenElement && void document.exitFullscreen(),
  true
)

// A frame that asks a question would hold up the window, and ask in the program's name.
window.addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), true)
const { print } = window
Object.assign(window, {
  alert: () => {},
  confirm: () => false,
  prompt: () => null,
  print: () => navigator.userActivation.hasBeenActive && print.call(window)
})
