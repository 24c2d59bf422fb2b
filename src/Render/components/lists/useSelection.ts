import { computed, ref } from 'vue'

/** The arrow keys go from one item of a list to the next. */
export function focusNeighbour(event: KeyboardEvent) {
  const { target, currentTarget, key } = event
  if (target !== currentTarget) return
  const item = currentTarget as HTMLElement
  const neighbour = ['ArrowDown', 'ArrowRight'].includes(key)
    ? item.nextElementSibling
    : ['ArrowUp', 'ArrowLeft'].includes(key) && item.previousElementSibling
  if (!(neighbour instanceof HTMLElement)) return
  event.preventDefault()
  neighbour.focus()
}

/** The selected position of a list, and the buttons that move what stands there. */
export function useSelection(
  length: () => number,
  start: number,
  onMove: (from: number, to: number) => void
) {
  const selected = ref(start)
  const isOnItem = () => selected.value >= 0 && selected.value < length()
  const canRise = computed(() => isOnItem() && selected.value > 0)
  const canFall = computed(() => isOnItem() && selected.value < length() - 1)

  function moveTo(target: number) {
    onMove(selected.value, target)
    selected.value = target
  }

  /** Makes an element the list's item at `index`: a click, Tab or an arrow key selects it. */
  const item = (index: number) => ({
    tabindex: index === (isOnItem() ? selected.value : 0) ? 0 : -1,
    onClick: () => (selected.value = index),
    onFocus: ({ target }: FocusEvent) => {
      // The pointer gives the focus also where it begins to drag.
      if ((target as HTMLElement).matches(':focus-visible')) selected.value = index
    },
    onKeydown: focusNeighbour
  })

  return {
    selected,
    item,
    canRise,
    canFall,
    top: () => canRise.value && moveTo(0),
    up: () => canRise.value && moveTo(selected.value - 1),
    down: () => canFall.value && moveTo(selected.value + 1),
    bottom: () => canFall.value && moveTo(length() - 1)
  }
}
