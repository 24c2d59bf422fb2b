import { computed, ref, watchEffect } from 'vue'

/** A long list for drawing: its first items at once, which fill the screen, and some more with every frame. */
export function useGradually<Item>(items: () => Item[], first: number, perFrame: number) {
  const count = ref(first)
  watchEffect((onCleanup) => {
    if (count.value >= items().length) return
    // The timer lets the frame be painted before the next items are made.
    let timer: ReturnType<typeof setTimeout> | undefined
    const frame = requestAnimationFrame(() => (timer = setTimeout(() => (count.value += perFrame), 1)))
    onCleanup(() => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
    })
  })
  return computed(() => items().slice(0, count.value))
}
