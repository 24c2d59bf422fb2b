import type { SettingsTreeNode } from '@share/book/settings/settingsTree.ts'
import { computed } from 'vue'
import { announceSetting } from '@render/commands/announce.ts'

/** A setting's text for a control. What the user enters is announced; what others write there is not. */
export const useUserValue = (props: { item: SettingsTreeNode }) =>
  computed({
    get: () => String(props.item.value ?? ''),
    set(value) {
      props.item.value = value
      announceSetting(props.item.key, value)
    }
  })
