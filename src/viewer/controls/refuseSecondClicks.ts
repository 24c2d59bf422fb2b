/**
 * Some readers click everything twice. Their second click would close at once what the first has opened, or press what has
 * come under the pointer meanwhile.
 */
import { pointsByHand } from '../dom.ts'

/** In milliseconds. */
const SECOND_TAP = 400
/** In pixels. */
const FINGER = 30

let first: MouseEvent | undefined
/** The parts of the page in which it was, as a bookmark's panel: the bookmark itself may be deleted by now. */
let places: EventTarget[] = []
window.addEventListener(
  'click',
  (click) => {
    if (isSecond(click)) return
    first = click
    places = click.composedPath()
  },
  true
)

function isSecond(event: MouseEvent) {
  // Keys click with 0, and each of them is meant.
  if (event.detail !== 1) return event.detail > 1
  // iPhones count each tap as the first one.
  if (!first || event === first || !pointsByHand()) return false
  const distance = Math.hypot(event.clientX - first.clientX, event.clientY - first.clientY)
  return event.timeStamp - first.timeStamp < SECOND_TAP && distance < FINGER
}

/** A double click on a tool counts once. In a panel or window it counts twice, unless it has begun elsewhere. */
export function refuseSecondClicks(place: HTMLElement, from: 'everywhere' | 'elsewhere') {
  const refuse = (event: MouseEvent) => {
    if (!isSecond(event) || (from === 'elsewhere' && places.includes(place))) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  // `mousedown` would take the focus from the search's field.
  for (const name of ['mousedown', 'click'] as const) place.addEventListener(name, refuse, true)
}
