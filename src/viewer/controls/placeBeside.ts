import { clamp } from '../turn/geometry.ts'

const GAP = 8

/**
 * Puts a tip or a menu next to its button, inside the window and on the stage's side of the button's bar: beside a bar
 * that stands upright, else above, or below where there is no room.
 */
export function placeBeside({ offsetWidth, offsetHeight, style }: HTMLElement, button: HTMLElement) {
  const bar = button.closest('.fx-bar') ?? button
  const own = button.getBoundingClientRect()
  const { left, right, top, bottom } = bar.getBoundingClientRect()
  const above = top - GAP - offsetHeight
  const [x, y] = bar.matches('.fx-rail')
    ? [
        left > innerWidth - right ? left - GAP - offsetWidth : right + GAP,
        own.top + (own.height - offsetHeight) / 2
      ]
    : [own.left + (own.width - offsetWidth) / 2, above >= GAP ? above : Math.max(bottom, own.bottom) + GAP]
  style.left = `${Math.round(clamp(x, GAP, innerWidth - GAP - offsetWidth))}px`
  style.top = `${Math.round(clamp(y, GAP, innerHeight - GAP - offsetHeight))}px`
}
