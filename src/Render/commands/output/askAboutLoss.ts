import { filesToDoWithout } from '@share/misc/lostFiles.ts'
import { myBasename } from '@share/misc/pathNames.ts'
import { showConfirmDialog } from '@render/components/questions/showConfirmDialog.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { store } from '@render/store/index.ts'

const NAMED_AT_MOST = 6

/** The files' own names tell a user nothing. */
function titleOf(file: string): string {
  const page = store.Main.leafcast_pages.findIndex((page) => [page.l, page.t, page.n].includes(file))
  if (page >= 0) return `${i18n.t('primarySider.page')} ${page + 1}`
  if (file.endsWith('javascript/editor.js')) return i18n.t('pageEditor.link')
  return file.endsWith('editor/files/config.js') ? i18n.t('ribbonTabs.edit') : myBasename(file)
}

/**
 * Does some work with the open book. One that fails since the book has lost files tells nothing: the user is asked, and
 * it begins again without them. Gives nothing when the user says no.
 */
export async function askAboutLoss<Outcome extends { reason?: string }>(
  work: (isLossAccepted: boolean) => Promise<Outcome>
): Promise<Outcome | undefined> {
  const outcome = await work(false)
  const lost = filesToDoWithout(outcome.reason)
  if (!lost) return outcome
  const titles = [...new Set(lost.map(titleOf))]
  const files = titles.slice(0, NAMED_AT_MOST).join(', ') + (titles.length > NAMED_AT_MOST ? ' …' : '')
  const answer = await showConfirmDialog({
    type: 'warning',
    title: i18n.t('reImport.title'),
    message: i18n.t('failureReason.lostFiles', { files }),
    confirmButtonText: i18n.t('messageButton.yes'),
    cancelButtonText: i18n.t('messageButton.no')
  }).catch(() => 'no')
  return answer === 'confirm' ? work(true) : undefined
}
