import { MessageTypes } from '@share/communicationTypes/messageTypes.ts'
import type { MyTemplateEntry } from '@share/moduleTypes/myTemplate.ts'
import { askMain } from '@render/commonUtils/askMain.ts'
import { store } from '@render/store/index.ts'

const getMyTemplateList = () => askMain<MyTemplateEntry[]>(MessageTypes.MY_TEMPLATES_GET_LIST)

/** Reads the saved templates into the store; there are none when that fails. */
export async function loadMyTemplates() {
  store.SecondarySider.SET_MY_TEMPLATE_LIST(await getMyTemplateList().catch(() => []))
}
