import { computed, ref } from 'vue'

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

  return {
    selected,
    canRise,
    canFall,
    top: () => canRise.value && moveTo(0),
    up: () => canRise.value && moveTo(selected.value - 1),
    down: () => canFall.value && moveTo(selected.value + 1),
    bottom: () => canFall.value && moveTo(length() - 1)
  }
}
