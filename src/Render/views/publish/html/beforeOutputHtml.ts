import { fs, path } from '@render/commonUtils/hostServices.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showMessage } from '@render/components/messages/showMessage.ts'
import { askAboutOutput, OutputAnswer } from '../beforeOutput.ts'

/** The folder itself may be missing: the publication makes it. A file name that leads elsewhere is refused. */
const isValidTarget = async (file: string, folder: string) =>
  path.isAbsolute(folder) &&
  path.dirname(file) === path.resolve(folder) &&
  ((await fs.pathExists(folder)) || (await fs.pathExists(path.dirname(folder))))

/** Checks the target of an HTML publication, and asks before it goes over another book. */
export async function beforeOutputHtml(htmlPath: string, outputDirPath: string): Promise<OutputAnswer> {
  if (!(await isValidTarget(htmlPath, outputDirPath))) {
    showMessage({ type: 'error', message: i18n.t('notVaildPath') })
    return OutputAnswer.notAnswered
  }
  // Two books in one folder share their pages and their record, whatever their names.
  const isTaken = [htmlPath, path.join(outputDirPath, 'javascript/config.js')].map((file) =>
    fs.pathExists(file)
  )
  if (!(await Promise.all(isTaken)).includes(true)) return OutputAnswer.goOn
  return askAboutOutput({
    message: i18n.t('v4_7_9.sameTip'),
    confirmButtonText: i18n.t('v4_7_9.sameyes'),
    cancelButtonText: i18n.t('v4_7_9.sameno')
  })
}
