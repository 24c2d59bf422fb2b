import { askMain } from '@render/commonUtils/askMain.ts'
import { store } from '@render/store/index.ts'

const getMyTemplateList = () => askMain('MY_TEMPLATES_GET_LIST')

/** Reads the saved templates into the store; there are none when that fails. */
export async function loadMyTemplates() {
  store.SecondarySider.SET_MY_TEMPLATE_LIST(await getMyTemplateList().catch(() => []))
}
