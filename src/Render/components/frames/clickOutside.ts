import type { Directive } from 'vue'

type Action = (event: MouseEvent, element: HTMLElement) => void

const listeners = new WeakMap<HTMLElement, (event: MouseEvent) => void>()

/** `v-click-outside="action"` calls the action for every click that meets neither the element nor its content. */
export const ClickOutside: Directive<HTMLElement, Action> = {
  mounted(element, { value: action }) {
    const listener = (event: MouseEvent) => {
      if (!element.contains(event.target as Node)) action(event, element)
    }
    listeners.set(element, listener)
    // While the click that showed the element is still on its way, only this phase is already over.
    document.addEventListener('click', listener, { capture: true })
  },
  unmounted(element) {
    document.removeEventListener('click', listeners.get(element)!, { capture: true })
  }
}
