import { fs, path } from '../../../commonUtils/hostServices'
import { i18n } from '../../../commonUtils/lang/i18n'
import { showMessage } from '../../../commonUtils/messages/showMessage'
import { askAboutOutput, OutputAnswer } from '../beforeOutput'

/** The folder itself may be missing: the publication makes it. */
const canHold = async (folder: string) =>
  path.isAbsolute(folder) && ((await fs.pathExists(folder)) || (await fs.pathExists(path.dirname(folder))))

/** Checks the target of an HTML publication, and asks before it goes over another book. */
export async function beforeOutputHtml(htmlPath: string, outputDirPath: string): Promise<OutputAnswer> {
  const isInFolder = path.dirname(htmlPath) === path.resolve(outputDirPath)
  if (!isInFolder || !(await canHold(outputDirPath))) {
    showMessage({ type: 'error', message: i18n.t('notVaildPath') })
    return OutputAnswer.notAnswered
  }
  if (!(await fs.pathExists(htmlPath))) return OutputAnswer.goOn
  return askAboutOutput({
    message: i18n.t('v4_7_9.sameTip'),
    confirmButtonText: i18n.t('v4_7_9.sameyes'),
    cancelButtonText: i18n.t('v4_7_9.sameno')
  })
}
