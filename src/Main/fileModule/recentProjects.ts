import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import { STATIC_FILE, STATIC_FOLDER } from '../filePath/index.ts'
import { named, replaceList } from '../utils/index.ts'

const MAX_ENTRIES = 50

/** Stands for every entry in a request to delete. */
const ALL = 'all'

/** Project files as they were last saved or opened, the latest first. */
interface RecentProjects {
  list: string[]
}

async function readList(): Promise<RecentProjects> {
  const recent: RecentProjects = JSON.parse(await readFile(STATIC_FILE().RPRO_JSON, 'utf8'))
  if (!Array.isArray(recent?.list)) throw new Error('The list of recent projects is damaged.')
  return recent
}

const updateRecentProjectList = (list: string[]) =>
  named(
    'ERROR IN UPDATE_RECENT_PROJECT_LIST WRITE_FILE!',
    () => replaceList(STATIC_FILE().RPRO_JSON, { list }, readList),
    'ERROR IN UPDATE_RECENT_PROJECT_LIST WRITE_FILE:'
  )

/** A missing or damaged list starts anew. */
export async function saveRecentProject(projectPath: string) {
  const { list } = await readList().catch(() => ({ list: [] }))
  const others = list.filter((entry) => entry !== projectPath)
  await updateRecentProjectList([projectPath, ...others].slice(0, MAX_ENTRIES))
}

export async function readRecentProjectList() {
  if (!existsSync(STATIC_FILE().RPRO_JSON)) return new ErrorReturnData('Not recent project data')
  return readList().then(
    (recent) => new ReturnData(recent),
    () => new ErrorReturnData('Fail to get recent project List')
  )
}

export async function deleteRecentProject(projectPath: string) {
  try {
    if (projectPath === ALL) {
      if (!existsSync(STATIC_FOLDER().STATIC_RPRO_PATH)) throw new Error('There is no list to clear.')
      await updateRecentProjectList([])
    } else {
      const { list } = await readList()
      const others = list.filter((entry) => entry !== projectPath)
      if (others.length < list.length) await updateRecentProjectList(others)
    }
    return new ReturnData('')
  } catch {
    return new ErrorReturnData('fail to delete recent list')
  }
}
