import { getPathFilename } from '@share/misc/pathNames.ts'
import { computed, reactive, ref } from 'vue'
import { getSavePath } from '@render/commands/output/getSavePath.ts'

/** The one file that a format writes, as `FileLoad` shows and judges it. */
export function useTargetFile(kind: string, suffix: string) {
  const path = ref('')
  const isAccepted = ref(true)
  void getSavePath(kind, suffix).then((proposed) => (path.value ||= proposed))
  return reactive({
    path,
    isAccepted,
    isValid: computed(() => isAccepted.value && path.value !== ''),
    params: computed(() => ({
      wholePath: path.value,
      savePath: '',
      filename: getPathFilename(path.value, false)
    }))
  })
}
