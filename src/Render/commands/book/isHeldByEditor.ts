import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showMessage } from '@render/components/messages/showMessage.ts'
import { store } from '@render/store/index.ts'

/**
 * The editor saves the pages as they stood when it opened: that would part them from their texts, or take a template's
 * elements away. Says so where it is open.
 */
export function isHeldByEditor() {
  const { isOpeningEditor } = store.Editor
  if (isOpeningEditor) showMessage({ message: i18n.t('leftPage.editorIsOpen') })
  return isOpeningEditor
}
