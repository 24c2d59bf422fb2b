import path from 'node:path'
import type { ProjectDirectory } from '../bookSkeleton/index.ts'
import { PUBLIC_PATH } from '../filePath/index.ts'
import { logger } from '../logger/index.ts'
import { FsUtils, unzip } from '../utils/index.ts'
import { inside } from './templateFolder.ts'

const STATIC_RESOURCE = path.join(PUBLIC_PATH, 'staticResource')

/** Lays a viewer template into a book folder. Files that the template doesn't hold stay. */
export async function initTemplate(templateKey: string, target: string | ProjectDirectory) {
  const folder = typeof target === 'string' ? target : target.dir
  try {
    await unzip(templateArchive(templateKey), folder).catch((error) => {
      throw new Error('UNCOMPRESS TEMPLATE FAIL !', { cause: error })
    })
    const icons = path.join(STATIC_RESOURCE, 'templateStatic/mb_icon')
    await FsUtils.COPY_FILE(icons, path.join(folder, 'style/mb_icon'))
  } catch (error) {
    logger.error(`ERROR IN INIT_TEMPLATE AND DETAIL: ${error}`)
    throw new Error('ERROR IN INIT_TEMPLATE !', { cause: error })
  }
}

/** The key comes from books, which may be anybody's: it names an archive, never a way to one. */
const templateArchive = (key: string) => inside(path.join(STATIC_RESOURCE, 'template'), `${key}.zip`)
