import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showConfirmDialog } from '@render/components/questions/showConfirmDialog.ts'

const askThen = (title: string, question: string, act: () => void) =>
  showConfirmDialog({ title: i18n.t(title), message: i18n.t(question) }).then(act, () => {})

export const askToStop = (act: () => void) => askThen('batchTipsbox.suptitle', 'batchTipsbox.issup', act)
export const askToDelete = (act: () => void) => askThen('batchTipsbox.deltitle', 'batchTipsbox.isdel', act)
