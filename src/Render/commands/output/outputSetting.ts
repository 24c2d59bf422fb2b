import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { store } from '@render/store/index.ts'
import { newHtmlOutputSetting } from '@render/store/ToolBar.ts'
import { fs } from '@render/commonUtils/hostServices.ts'
import { getStoreData } from '@render/commonUtils/storeData.ts'
import { iconOfProject } from './chosenIcons.ts'
import { getSavePath } from './getSavePath.ts'
import { iconForBook, optionsOfImported, titleForBook, type StoredHtmlOptions } from './htmlOptions.ts'
import { plainScript, rememberOwnScript } from './projectScript.ts'
import { optionsForBook } from './textsOfBook.ts'

const TEXTS = ['htmlTitle', 'htmlKeywords', 'savePath', 'filename', 'htmlDesc', 'htmlJs'] as const
const SWITCHES = ['isCreateHtmlText', 'isOutputZip', 'isAllowSearch', 'disableCaching'] as const

/** Fills in what the next publication of a book without options of its own would begin with. */
export async function proposeOutputSetting() {
  const setting = store.ToolBar.HtmlOutputSetting
  setting.savePath ||= await getSavePath('html', 'html')
  if (setting.isGet) return
  const stored = await getStoreData<StoredHtmlOptions>(SettingsStoreTypes.GET_OUTPUT_SETHTML)
  const last = { ...optionsForBook(stored), ...optionsOfImported() }
  for (const key of TEXTS) setting[key] = last[key] || setting[key]
  setting.htmlTitle = titleForBook(setting.htmlTitle)
  for (const key of SWITCHES) setting[key] = last[key] ?? setting[key]
  if (last.htmlIcon && fs.existsSync(last.htmlIcon)) setting.htmlIcon = iconForBook(last.htmlIcon)
}

/** Puts the options of HTML publications into the working book, so that its project file carries them. */
export async function writeOutputSetting() {
  const { HtmlOutputSetting } = store.ToolBar
  if (!HtmlOutputSetting.isGet) return
  try {
    await fs.outputFile(renderResourcePath.ENABLE_OUTPUTSETTING_JSON_PATH, JSON.stringify(HtmlOutputSetting))
    await rememberOwnScript(HtmlOutputSetting.htmlJs)
  } catch (error) {
    console.info('The output options are not kept:', (error as Error).message)
  }
}

/** Takes the options over from the working book, if it has any. */
export async function readOutputsetting() {
  const file = renderResourcePath.ENABLE_OUTPUTSETTING_JSON_PATH
  if (!(await fs.pathExists(file))) return
  try {
    const setting = knownOptions(JSON.parse(await fs.readFile(file, 'utf8')))
    setting.htmlIcon = await iconOfProject(setting.htmlIcon)
    setting.htmlJs = plainScript(setting.htmlJs)
    store.ToolBar.HtmlOutputSetting = setting
    store.ToolBar.projectScript = setting.htmlJs
    store.ToolBar.projectFolder = setting.savePath
  } catch (error) {
    console.info('The output options can not be read:', (error as Error).message)
  }
}

/** The project may be anybody's, or of another release. What makes no sense stays as in a new book. */
function knownOptions(stored: Record<string, unknown>) {
  const options = newHtmlOutputSetting()
  const known = Object.entries(options).filter(([key, usual]) => typeof stored[key] === typeof usual)
  return Object.assign(options, Object.fromEntries(known.map(([key]) => [key, stored[key]])))
}
