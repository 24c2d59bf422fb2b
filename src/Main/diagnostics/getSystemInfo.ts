import os from 'node:os'
import { getDiskSize } from '../add-on/index.ts'
import { FOLDER_PATH } from '../filePath/index.ts'
import { logger } from '../logger/index.ts'

const inGigabytes = (bytes: number) => `${bytes / 1024 ** 3} G`

/** What the maker's support learns of the computer. Its tools know the members by these names. */
export async function getSystemInfo() {
  const { USERDATA_PATH, TEMP_PATH } = FOLDER_PATH()
  const processors = os.cpus()
  const { free, total } = getDiskSize(TEMP_PATH)
  if (!total) logger.info(`The size of the disk of ${TEMP_PATH} is not known.`)
  return {
    appVersion: APP_VERSION,
    appName: APP_PACKAGE_NAME,
    systemArch: process.arch,
    systemCpuLength: processors.length,
    cpuModel: processors[0]?.model ?? '',
    systemplatform: process.platform,
    currentTime: new Date().toLocaleString(),
    useDataPath: USERDATA_PATH,
    tempPath: TEMP_PATH,
    systemDiskFreeSpace: inGigabytes(free),
    systemDiskTotalSpace: inGigabytes(total),
    countryCode: countryCode()
  }
}

/** The environment comes first: Node takes a system without a locale for an American one. */
function countryCode() {
  const locale = process.env.LC_ALL || process.env.LANG || Intl.DateTimeFormat().resolvedOptions().locale
  return /[_-]([A-Z]{2})\b/.exec(locale)?.[1] ?? ''
}
