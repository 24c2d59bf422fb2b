import { watch } from 'vue'
import { store } from '@render/store/index.ts'

/** What a dialog's "Default" button does: every section has answered when the flag falls again. */
export function resetSections() {
  store.ToolBar.IMPORT_RESET(true)
  store.ToolBar.IMPORT_RESET(false)
}

export function useReset(reset: () => void) {
  watch(
    () => store.ToolBar.reset,
    (isReset) => isReset && reset(),
    { flush: 'sync' }
  )
}
