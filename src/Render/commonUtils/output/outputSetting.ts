import { renderResourcePath } from '@share/paths/renderResourcePath'
import { store } from '../../store'
import { fs } from '../hostServices'
import { getDocumentPath } from '../paths'

/** Puts the options of HTML publications into the working book, so that its project file carries them. */
export async function writeOutputSetting() {
  const { HtmlOutputSetting } = store.ToolBar
  if (!HtmlOutputSetting.isGet) return
  try {
    await fs.outputFile(renderResourcePath.ENABLE_OUTPUTSETTING_JSON_PATH, JSON.stringify(HtmlOutputSetting))
  } catch (error) {
    console.info('The output options are not kept:', (error as Error).message)
  }
}

/** Takes the options over from the working book, if it has any. */
export async function readOutputsetting() {
  const file = renderResourcePath.ENABLE_OUTPUTSETTING_JSON_PATH
  if (!(await fs.pathExists(file))) return
  try {
    const setting: typeof store.ToolBar.HtmlOutputSetting = JSON.parse(await fs.readFile(file, 'utf8'))
    if (setting.savePath && !(await fs.pathExists(setting.savePath))) setting.savePath = getDocumentPath()
    store.ToolBar.HtmlOutputSetting = setting
  } catch (error) {
    console.info('The output options can not be read:', (error as Error).message)
  }
}
