/** What a test does in a window's page. */
import { nextTick } from 'vue'

/** The button with this label; the one of the dialog on top when several have it. */
export const buttonNamed = (label: string) =>
  [...document.querySelectorAll('button')].findLast((button) => button.textContent?.trim() === label)!

export function press(label: string) {
  buttonNamed(label).click()
  return nextTick()
}

export function fillIn(box: HTMLInputElement, text: string) {
  box.value = text
  box.dispatchEvent(new Event('input'))
  return nextTick()
}
