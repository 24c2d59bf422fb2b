import { myBasename } from '@share/misc/pathNames.ts'
import { showConfirmDialog, type ConfirmRequest } from '@render/components/questions/showConfirmDialog.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { lookForFile } from '@render/commands/lookForFile.ts'

export enum OutputAnswer {
  notAnswered = -1,
  keep,
  goOn
}

export async function askAboutOutput(request: Partial<ConfirmRequest>): Promise<OutputAnswer> {
  try {
    await showConfirmDialog({ title: i18n.t('reImport.title'), ...request })
    return OutputAnswer.goOn
  } catch (reason) {
    return reason === 'cancel' ? OutputAnswer.keep : OutputAnswer.notAnswered
  }
}

export const replaceQuestion = (file: string) => `${myBasename(file)} ${i18n.t('message.coverfile')}`

/** Asks before a publication replaces a file. */
export async function beforeOutput(appPath: string): Promise<OutputAnswer> {
  const isThere = await lookForFile(appPath)
  if (isThere === undefined) return OutputAnswer.notAnswered
  if (!isThere) return OutputAnswer.goOn
  return askAboutOutput({
    message: replaceQuestion(appPath),
    confirmButtonText: i18n.t('messageButton.yes'),
    cancelButtonText: i18n.t('messageButton.no')
  })
}
