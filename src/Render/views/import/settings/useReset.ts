import { watch } from 'vue'
import { store } from '@render/store/index.ts'

/** The import dialog's "Default" button raises a flag, which each section answers by itself. */
export function useReset(reset: () => void) {
  watch(
    () => store.ToolBar.reset,
    (isReset) => isReset && reset(),
    { immediate: true }
  )
}
