import { copyFile, mkdir, readFile, stat } from 'node:fs/promises'
import path from 'node:path'
import { DEAULT_LOADING_BACKGROUND_COLOR } from '@share/book/constants.ts'
import { RELATIVE_FILES_EXTFILE_DIR } from '@share/paths/folderNames.ts'
import { editionWord } from '@share/tools/env.ts'
import { ProjectDirectory } from '../bookSkeleton/index.ts'
import { PUBLIC_PATH } from '../filePath/index.ts'
import { FsUtils, replaceFile } from '../utils/index.ts'
import type { IndexPageOptions } from './indexPageOptions.ts'
import { fillMarkers } from './pageMarkers.ts'
import { readConfigJs } from './readConfigJs.ts'

const pageShell = (name: string) => path.join(PUBLIC_PATH, 'staticResource', 'html', name)

async function readBook(dataDir: string) {
  const hasConfig = await FsUtils.ISEXIS_FILE(new ProjectDirectory(dataDir).JAVASCRIPT_CONFIG_FILE)
  return hasConfig ? readConfigJs(dataDir) : undefined
}

/** Colours come from strangers' books too and end up in the page's style. */
const COLOUR = /^[#\w\s(),.%/-]+$/

/** The page has the colour of the loading screen from its first moment. */
async function getBackgroundColor(dataDir: string): Promise<string> {
  const book = await readBook(dataDir).catch(() => undefined)
  const colour = book?.bookConfig?.loadingMainColor
  return colour && COLOUR.test(colour) ? colour : DEAULT_LOADING_BACKGROUND_COLOR
}

/** Whether some page is stored as a PDF. */
async function shouldImportPdfJs(dataDir: string): Promise<boolean> {
  const { leafcast_pages = [] } = (await readBook(dataDir)) ?? {}
  return leafcast_pages.some((page) => page.n?.endsWith('.zip'))
}

async function copyIcon(icon: string, directory: ProjectDirectory): Promise<string> {
  const name = `htmlIcon${path.extname(icon)}`
  await mkdir(directory.FILES_EXTFILE_DIR, { recursive: true })
  await copyFile(icon, path.join(directory.FILES_EXTFILE_DIR, name))
  return `${RELATIVE_FILES_EXTFILE_DIR}/${name}`
}

/** The finished page for a book folder, from one of the page shells. */
async function replaceHTML(
  htmlPath: string,
  htmlProjectDir: string,
  outputInfo?: IndexPageOptions
): Promise<string> {
  const directory = new ProjectDirectory(htmlProjectDir)
  const shell = await readFile(htmlPath, 'utf8')
  const hasEditorData = await FsUtils.ISEXIS_FILE(directory.FILES_EDITOR_CONFIG_FILE)
  return fillMarkers(shell, {
    options: outputInfo,
    icon: outputInfo?.htmlIcon ? await copyIcon(outputInfo.htmlIcon, directory) : undefined,
    backgroundColor: await getBackgroundColor(htmlProjectDir),
    needsPdfReader: !outputInfo?.checkPDFJS || (await shouldImportPdfJs(htmlProjectDir)),
    hasEditorData,
    hasLanguageFiles: Boolean(outputInfo?.hasLanguageFiles),
    hasEditorTexts: await FsUtils.ISEXIS_FILE(directory.FILES_EDITOR_TEXT_CONFIG_FILE),
    // A book of the base edition has editor data once it was published as a PDF, but never got these files.
    hasReaderFiles:
      editionWord() !== 'base' ||
      (hasEditorData && (await FsUtils.ISEXIS_FILE(path.join(directory.JAVASCRIPT_DIR, 'app.js'))))
  })
}

/**
 * Writes the start page of a book and returns its path. `outputPath` is the book folder or the page itself;
 * without options it becomes the page of the working book. Write config.js first: the page takes its colour.
 */
export async function buildIndex_Html(
  outputPath: string,
  outputInfo?: IndexPageOptions,
  useUploadHTML = false
): Promise<string> {
  const isFolder = await stat(outputPath).then(
    (place) => place.isDirectory(),
    () => false
  )
  const folder = isFolder ? outputPath : path.dirname(outputPath)
  const namedPage = path.join(folder, `${outputInfo?.filename || 'index'}.html`)
  const page = outputInfo || isFolder ? namedPage : outputPath
  const options = useUploadHTML && outputInfo ? { ...outputInfo, checkPDFJS: true } : outputInfo
  const shell = pageShell(useUploadHTML ? 'Upload.html' : 'BookPreview.html')
  await replaceFile(page, await replaceHTML(shell, folder, options))
  return page
}
