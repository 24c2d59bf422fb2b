import { rm } from 'node:fs/promises'
import type { UploadPreparation } from '@share/moduleTypes/upload.ts'
import { ERROR_UPLOAD_MSG } from '@share/moduleTypes/uploadErrors.ts'
import { hasFurtherLanguages } from '@share/viewerLanguages/languageFiles.ts'
import { formatProjectFile, refuseLoss } from '../bookCopy/index.ts'
import { buildIndex_Html, writePublishedConfig } from '../bookFiles/index.ts'
import { createTempBook, createTempDir } from '../bookSkeleton/index.ts'
import { createTextHTML } from '../publishModule/index.ts'
import { named } from '../utils/index.ts'

/** The program prepares one upload at a time. */
let _TEMPLATE_UPLOAD_DIR = ''

/** Nobody waits for it; what stays is removed at the next start. */
export function removeLastUploadFolder() {
  if (_TEMPLATE_UPLOAD_DIR) rm(_TEMPLATE_UPLOAD_DIR, { recursive: true, force: true }).catch(() => {})
}

/** Publishes the book into a new scratch folder, as it will stand at the service, and gives the folder. */
export async function createUploadFolder({ book, uploadHtmlOpts, srcDir, consent }: UploadPreparation) {
  removeLastUploadFolder()
  _TEMPLATE_UPLOAD_DIR = await createTempDir()
  const target = await createTempBook(_TEMPLATE_UPLOAD_DIR)
  await refuseLoss(await formatProjectFile(book, srcDir, target), { bookDir: srcDir, consent })

  const hasTextPages = uploadHtmlOpts.isAllowSearch && uploadHtmlOpts.isCreateHtmlText
  const pageOptions = {
    ...uploadHtmlOpts,
    book,
    uploadQuillmere: true,
    hasLanguageFiles: hasFurtherLanguages(book),
    insertBasicHtml: hasTextPages,
    isCreateHtmlText: hasTextPages
  }
  await named(ERROR_UPLOAD_MSG.更新工程入口文件失败, () =>
    buildIndex_Html(target.INDEX_HTML_FILE, pageOptions, true)
  )
  await named(ERROR_UPLOAD_MSG.更新工程配置文件失败, () => writePublishedConfig(book, target))
  if (hasTextPages) await createTextHTML({ book }, target)
  return target.dir
}
