import { ReturnData } from '@share/misc/returnData.ts'
import { EditorFSApi, type ShowEditorRequest } from '@share/moduleTypes/editor.ts'
import { RELATIVE_EDITOR_DIR } from '@share/paths/folderNames.ts'
import { showOpen, type ShellApp, type ShellWindow } from '../../shell/index.ts'
import { createFolderStructure, workingBook } from '../bookSkeleton/index.ts'
import { copyEditorPage, editorCatalog, initEditorConfig } from '../editorFolder/index.ts'
import { getNodeNetwork } from '../localServer/index.ts'
import { logger } from '../logger/index.ts'
import { failedWith, FsUtils } from '../utils/index.ts'
import { windowFactory } from '../window/index.ts'
import { creatEditorWin } from './editorWindow.ts'
import { handleEditorApi, type EditorHost } from './handleEditorApi.ts'
import { MOVED_PARTS, parseFilePath } from './parseFilePath.ts'

export function addEditorListener(app: ShellApp, parentWin: ShellWindow) {
  const host: EditorHost = {
    openOffscreen: app.openOffscreen,
    askForFile: async (options) => (await showOpen(windowFactory.getEditorWindow()!, options))[0],
    sendBook: (book) => parentWin.send('CLOSE_EDITOR_SEND_CONFIG', book),
    closeEditor: () => void windowFactory.getEditorWindow()?.close()
  }
  app.requests.redirectEndpoints([...EditorFSApi], async (request) => {
    const reply = await handleEditorApi(request, host)
    return new Response(JSON.stringify(reply), { headers: { 'Content-Type': 'text/html' } })
  })
  app.requests.moveFiles(MOVED_PARTS, parseFilePath)

  app.channels.handle('SHOW_EDITOR', async (_from, request) => {
    try {
      await showEditor(app, parentWin, request)
      const editorHtmlPath = `http://127.0.0.1:${getNodeNetwork().port}/${RELATIVE_EDITOR_DIR}/index.html`
      return new ReturnData({ editorHtmlPath })
    } catch (error) {
      logger.error('fail to load editor', (error as Error).message)
      return failedWith(error as Error, 'fail to load editor')
    }
  })
  app.channels.on('EDITOR_GET_DATE_FROM_MAIN', (_from, names) => parentWin.send('GET_DATE_FROM_MAIN', names))
}

async function showEditor(app: ShellApp, parentWin: ShellWindow, request: ShowEditorRequest) {
  logger.info('SHOW_EDITOR --- start')
  if (windowFactory.getEditorWindow()?.isDestroyed() === false) return
  const book = workingBook()
  const hasEditor = await FsUtils.ISEXIS_FILE(book.FILES_EDITOR_CONFIG_FILE)
  if (!hasEditor) await createFolderStructure(book.FILES_EDITOR_DIR, editorCatalog)
  logger.info('initEditorConfig --- start')
  await initEditorConfig(request, hasEditor)
  logger.info('initEditorConfig --- end')
  await copyEditorPage(book)
  logger.info('creatEditorWin --- start')
  await creatEditorWin(app, parentWin)
  logger.info('creatEditorWin --- end')
}
