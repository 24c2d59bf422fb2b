import { onBeforeUnmount, onMounted, type Ref } from 'vue'

const FOCUSABLE = 'a[href], button:enabled, input:enabled, textarea:enabled, select:enabled, [tabindex="0"]'

/** Keeps Tab inside a dialog and gives the focus back to where it was when the dialog goes. */
export function useModalFocus(box: Ref<HTMLElement | null>, takeFocus = true) {
  let before: Element | null = null

  function keepInside(event: KeyboardEvent) {
    if (event.key !== 'Tab' || !box.value) return
    const places = [...box.value.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
      (place) => place.tabIndex >= 0 && place.checkVisibility()
    )
    const [first, last] = [places.at(0), places.at(-1)]
    if (!first || !last) {
      event.preventDefault()
      return
    }
    const leaves = document.activeElement === (event.shiftKey ? first : last)
    if (!leaves && box.value.contains(document.activeElement) && document.activeElement !== box.value) return
    if (!leaves && !event.shiftKey) return
    event.preventDefault()
    ;(event.shiftKey ? last : first).focus()
  }

  onMounted(() => {
    before = document.activeElement
    if (takeFocus) box.value?.focus()
    box.value?.addEventListener('keydown', keepInside)
  })
  onBeforeUnmount(() => returnFocus(before))
}

/** A menu's entry is gone by then: the focus goes to what the screen has marked as its main thing. */
export function returnFocus(before: Element | null) {
  const isThere = before instanceof HTMLElement && before !== document.body && before.isConnected
  const place = isThere ? before : document.querySelector<HTMLElement>('[data-main-focus]')
  place?.focus()
}
