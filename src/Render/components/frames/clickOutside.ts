import type { Directive } from 'vue'

type Action = (event: MouseEvent, element: HTMLElement) => void

const endings = new WeakMap<HTMLElement, AbortController>()

/**
 * `v-click-outside="action"` calls the action for every click that meets neither the element nor its content. Marking
 * a text may end outside, and lists and pickers open at the page's end: neither is such a click.
 */
export const ClickOutside: Directive<HTMLElement, Action> = {
  mounted(element, { value: action }) {
    const ending = new AbortController()
    endings.set(element, ending)
    const isInside = ({ target }: Event) =>
      element.contains(target as Node) || (target instanceof Element && target.closest('.el-popper') !== null)
    let isPressedInside = false
    // While the click that showed the element is still on its way, only this phase is already over.
    const options = { capture: true, signal: ending.signal }
    document.addEventListener('mousedown', (event) => (isPressedInside = isInside(event)), options)
    document.addEventListener(
      'click',
      (event) => {
        if (!isPressedInside && !isInside(event)) action(event, element)
        isPressedInside = false
      },
      options
    )
  },
  unmounted: (element) => endings.get(element)?.abort()
}
