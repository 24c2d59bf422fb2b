import Sortable from 'sortablejs'
import { onBeforeUnmount, ref, watch, type Ref } from 'vue'

/**
 * Lets the user drag the elements of a list to other places. `onMove` gets the old and the new position; the list
 * itself must then follow, since the element goes back to where it was.
 */
export function useReorder(
  list: Readonly<Ref<HTMLElement | null>>,
  onMove: (from: number, to: number) => void
) {
  const isDragging = ref(false)
  let sortable: Sortable | undefined

  watch(list, (element) => {
    sortable?.destroy()
    sortable = element
      ? Sortable.create(element, {
          animation: 150,
          onStart: () => (isDragging.value = true),
          onEnd: ({ item, oldIndex, newIndex }) => {
            isDragging.value = false
            if (oldIndex === undefined || newIndex === undefined || oldIndex === newIndex) return
            item.remove()
            element.insertBefore(item, element.children[oldIndex] ?? null)
            onMove(oldIndex, newIndex)
          }
        })
      : undefined
  })
  onBeforeUnmount(() => sortable?.destroy())
  return { isDragging }
}
