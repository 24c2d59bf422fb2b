import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { inTempDir, ProjectDirectory } from '../bookSkeleton/index.ts'
import { FOLDER_PATH } from '../filePath/index.ts'
import { admitFiles } from '../gate/index.ts'
import { copyAsNew, isThere, placeFolder, readFromZip } from '../utils/index.ts'

const RECORD = 'files/enable_outputsetting.json'
const ICONS = /files\/icons\/\w+\.\w+/g
const LARGEST = 10 * 1024 * 1024

/** What the book in a project file was published as. Its icons come into the working book. */
export const publishedIn = (vdpkPath: string): Promise<string> =>
  inTempDir(async (dir) => {
    if (!(await isThere(vdpkPath))) return ''
    const take = async (name: string) => {
      const content = (await readFromZip(vdpkPath, name, LARGEST)) ?? ''
      await mkdir(path.dirname(path.join(dir, name)), { recursive: true })
      await writeFile(path.join(dir, name), content)
      return String(content)
    }
    const record = await take(RECORD)
    for (const icon of new Set(record.match(ICONS))) await take(icon)
    await admitFiles(dir)
    const [from, to] = [dir, FOLDER_PATH().PROJECT_PATH].map(
      (book) => new ProjectDirectory(book).FILES_ICONS_DIR
    )
    await mkdir(from, { recursive: true })
    await placeFolder(from, to, copyAsNew)
    return record
  })
