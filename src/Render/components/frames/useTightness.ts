import { nextTick, onBeforeUnmount, onMounted, ref, type Ref, watch } from 'vue'

/**
 * Whether a bar has too little room for its labels, which differ in length from language to language.
 * `isShort` is asked while they are all shown, and again when the bar or one of the `texts` changes.
 */
export function useTightness(
  bar: Readonly<Ref<HTMLElement | null>>,
  isShort: () => boolean,
  texts: () => unknown
) {
  const isTight = ref(false)

  async function fit() {
    isTight.value = false
    await nextTick()
    isTight.value = bar.value !== null && isShort()
  }

  const observer = new ResizeObserver(fit)
  onMounted(() => observer.observe(bar.value!))
  onBeforeUnmount(() => observer.disconnect())
  watch(texts, fit)
  return isTight
}
