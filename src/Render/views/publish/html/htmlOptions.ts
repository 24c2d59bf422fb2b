import { getPathSuffix } from '@share/misc/pathNames.ts'
import { HtmlOptions } from '@share/moduleTypes/publish.ts'
import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { showOpenWindow } from '@render/commonUtils/fileDialogs.ts'
import { fs } from '@render/commonUtils/hostServices.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { getPublishFileName } from '@render/commands/output/fileNames.ts'

/** A record stored earlier may lack what was added since. */
export type StoredHtmlOptions = Partial<HtmlOptions>

export const defaultHtmlOptions = (isBatch: boolean): HtmlOptions => ({
  ...new HtmlOptions({ htmlTitle: getPublishFileName() }),
  htmlIcon: renderResourcePath.DEFAULT_HTML_ICON,
  customHTMLTitle: !isBatch,
  customHTMLFilename: !isBatch
})

const ICON_TYPES = ['png', 'jpg']

/**
 * The icon when it still exists, else the program's own. A project file from elsewhere may name any file of this
 * machine, which a publication would carry out into the world.
 */
export const usableIcon = (icon?: string) =>
  icon && ICON_TYPES.includes(getPathSuffix(icon)) && fs.existsSync(icon)
    ? icon
    : renderResourcePath.DEFAULT_HTML_ICON

export async function chooseHtmlIcon(): Promise<string | undefined> {
  const [icon] = await showOpenWindow({
    title: i18n.t('outputApk.choose'),
    filters: [{ name: 'image', extensions: ICON_TYPES }],
    properties: ['openFile']
  })
  return icon
}
