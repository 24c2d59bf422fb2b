import { watch } from 'vue'
import { store } from '@render/store/index.ts'
import { isBatchOpen } from '../lastSettings.ts'

/** What a dialog's "Default" button does: every section has answered when the flag falls again. */
export function resetSections() {
  store.ToolBar.IMPORT_RESET(true)
  store.ToolBar.IMPORT_RESET(false)
}

export function useReset(reset: () => void) {
  // The hidden import dialog keeps what was chosen in it while a batch's settings are reset.
  const isOfBatch = isBatchOpen()
  watch(
    () => store.ToolBar.reset,
    (isReset) => isReset && isOfBatch === isBatchOpen() && reset(),
    { flush: 'sync' }
  )
}
