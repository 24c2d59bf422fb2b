import path from 'node:path'
import {
  ASSISTANT_DIR_NAME,
  EDITOR_DIR_NAME,
  EXTFILE_DIR_NAME,
  BATCH_DIR_NAME,
  FEEDBACK_DIR_NAME,
  FILES_DIR_NAME,
  LARGE_IMG_DIR_NAME,
  PROJECT_DIR_NAME,
  THUMB_IMG_DIR_NAME
} from '@share/paths/folderNames.ts'
import { proTempDir } from '@share/tools/env.ts'
import { systemFolders } from './systemFolders.ts'

export const getDiffSaltDir = () => proTempDir()

const FOLDER_NAME = () => ({
  _PRO_TEMP_DIR: getDiffSaltDir(),
  _PROJECT: PROJECT_DIR_NAME,
  _FILES: FILES_DIR_NAME,
  _PAGES: 'pages',
  _JAVASCRIPT: 'javascript',
  _STYLE: 'style',
  _EXTFILE: EXTFILE_DIR_NAME,
  _PAGE: LARGE_IMG_DIR_NAME,
  _SEARCH: 'search',
  _THUMB: THUMB_IMG_DIR_NAME,
  _ASSISTANT: ASSISTANT_DIR_NAME,
  _PDFOUTPUT: 'pdfOutput',
  _EDITOR: EDITOR_DIR_NAME,
  _TEMPDIR: 'tempDir',
  _RPRO: 'rpro',
  _APKKEY: 'apkKey',
  _MYTEMPLATE: 'myTemplate',
  _BATCHDIR: BATCH_DIR_NAME,
  _PAGECUT: 'pagecut',
  _PLUGIN: 'plugin',
  _APKSIGN: 'apksign',
  _PREVIEW: 'preview'
})

/** Every place of the program outside a book's own contents, as the system folders stand right now. */
export class FilePathClass {
  private readonly names = FOLDER_NAME()

  // Application data: never moved by the preferences.
  readonly STATIC_APPDATA = path.normalize(systemFolders().getPath('appData'))
  readonly STATIC_A_BASE_PATH = path.join(this.STATIC_APPDATA, this.names._PRO_TEMP_DIR)
  readonly STATIC_RPRO_PATH = path.join(this.STATIC_A_BASE_PATH, this.names._RPRO)
  readonly STATIC_APKKEY_PATH = path.join(this.STATIC_A_BASE_PATH, this.names._APKKEY)
  readonly RPRO_JSON = path.join(this.STATIC_RPRO_PATH, 'rpro.json')
  readonly SIGN_JSON = path.join(this.STATIC_APKKEY_PATH, 'sign.json')
  readonly SETTINGS_JSON = path.join(this.STATIC_A_BASE_PATH, 'settings.json')

  // Scratch root: working book, log and everything that a run leaves behind.
  readonly TEMP_PATH = path.normalize(systemFolders().getPath('temp'))
  readonly T_BASE_PATH = path.join(this.TEMP_PATH, this.names._PRO_TEMP_DIR)
  readonly PAGECUT_PATH = path.join(this.T_BASE_PATH, this.names._PAGECUT)
  readonly TEMPDIR_PATH = path.join(this.T_BASE_PATH, this.names._TEMPDIR)
  readonly BATCH_PATH = path.join(this.T_BASE_PATH, this.names._BATCHDIR)
  readonly BATCH_PDFOUTPUT_PATH = path.join(this.T_BASE_PATH, 'batchPdfOutput')
  readonly PDFOUTPUT_PATH = path.join(this.T_BASE_PATH, this.names._PDFOUTPUT)
  readonly PLUGIN_PATH = path.join(this.T_BASE_PATH, this.names._PLUGIN)
  readonly SIGN_PATH = path.join(this.T_BASE_PATH, this.names._APKSIGN)
  readonly TTS_PATH = path.join(this.T_BASE_PATH, 'tts')
  readonly TEMP_ROOT_DIR_FEEDBACK_PATH = path.join(this.T_BASE_PATH, FEEDBACK_DIR_NAME)
  readonly DIV2ODOV_LOG = path.join(this.T_BASE_PATH, 'log', 'div2odov.log')

  // The working book.
  readonly PROJECT_PATH = path.join(this.T_BASE_PATH, this.names._PROJECT)
  readonly INDEX_HTML_PATH = path.join(this.PROJECT_PATH, 'index.html')
  readonly JAVASCRIPT_PATH = path.join(this.PROJECT_PATH, this.names._JAVASCRIPT)
  readonly CONFIG_JS_PATH = path.join(this.JAVASCRIPT_PATH, 'config.js')
  readonly EDITOR_JS_PATH = path.join(this.JAVASCRIPT_PATH, 'editor.js')
  readonly STYLE_PATH = path.join(this.PROJECT_PATH, this.names._STYLE)
  readonly FILES_PATH = path.join(this.PROJECT_PATH, this.names._FILES)
  readonly EXTFILE_PATH = path.join(this.FILES_PATH, this.names._EXTFILE)
  readonly PAGE_PATH = path.join(this.FILES_PATH, this.names._PAGE)
  readonly THUMB_PATH = path.join(this.FILES_PATH, this.names._THUMB)
  readonly ASSISTANT_PATH = path.join(this.FILES_PATH, this.names._ASSISTANT)
  readonly PREVIEW_PATH = path.join(this.FILES_PATH, this.names._PREVIEW)
  readonly EDITOR_PATH = path.join(this.FILES_PATH, this.names._EDITOR)
  readonly EDITOR_CONFIG_JS = path.join(this.EDITOR_PATH, this.names._FILES, 'config.js')
  readonly SEARCH_PATH = path.join(this.FILES_PATH, this.names._SEARCH)
  readonly BOOK_CONFIG_JS = path.join(this.SEARCH_PATH, 'book_config.js')
  readonly ENABLE_PASSWORD_JSON = path.join(this.FILES_PATH, 'enable_password.json')
  readonly ENABLE_OUTPUTSETTING_JSON = path.join(this.FILES_PATH, 'enable_outputsetting.json')
  readonly EXEFONT_JSON = path.join(this.FILES_PATH, 'exefont.json')

  // User data.
  readonly USERDATA_PATH = path.normalize(systemFolders().getPath('userData'))
  readonly U_BASE_PATH = path.join(this.USERDATA_PATH, this.names._PRO_TEMP_DIR)
  readonly MYTEMPLATE_PATH = path.join(this.U_BASE_PATH, this.names._MYTEMPLATE)
  readonly MY_TEMPLATE_JSON = path.join(this.MYTEMPLATE_PATH, 'myTemplate.json')
}
