import { reactive, ref } from 'vue'

export type ShareState = ReturnType<typeof useUploadHook>

/** Which uploaded book is shown, and in which dialogs. Every caller has a state of its own. */
export function useUploadHook() {
  const shareBookInfo = reactive({
    bookUrl: '',
    pagesLength: 0,
    clientBookId: undefined as string | undefined
  })
  const showBookSharePanel = ref(false)
  const showBookPreviewPanel = ref(false)
  return {
    shareBookInfo,
    showBookSharePanel,
    showBookPreviewPanel,
    updateBookInfo: (info: Partial<typeof shareBookInfo>) => void Object.assign(shareBookInfo, info),
    openBookSharePanel: () => void (showBookSharePanel.value = true),
    closeBookSharePanel: () => void (showBookSharePanel.value = false),
    openBookPreviewPanel: () => void (showBookPreviewPanel.value = true),
    closeBookPreviewPanel: () => void (showBookPreviewPanel.value = false)
  }
}
