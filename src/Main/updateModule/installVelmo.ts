import { existsSync } from 'node:fs'
import { chmod } from 'node:fs/promises'
import path from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import type { DownloadRecord } from '@share/moduleTypes/update.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { getStoreData } from '../storeModule/index.ts'
import { placeInside, toInstall, unzip } from '../utils/index.ts'
import { verifyInstaller } from './verifyInstaller.ts'

const LOOKS = 3
const BETWEEN_LOOKS = 1000

/** Unpacks the downloaded package where it lies, and starts its installer if the maker has signed it. */
export async function installVelmo() {
  const record = getStoreData<DownloadRecord>(SettingsStoreTypes.DOWNLOAD_NOW)
  if (!record?.saveProPath) throw new Error('No new version has been downloaded.')
  const folder = path.dirname(record.saveProPath)
  // The name holds the version as the maker's site has sent it.
  const installer = placeInside(folder, record.exeName)
  if (!installer) throw new Error("The installer's name leaves the package's folder.")

  await unzip(record.saveProPath, folder).catch((error: Error) => {
    throw new Error(`Compressing Install Error: ${error.message}`, { cause: error })
  })
  await untilThere(installer)
  await verifyInstaller(installer)
  await chmod(installer, 0o755)
  await toInstall(installer)
}

/** A virus scanner may hold a new program back for a moment. */
async function untilThere(installer: string) {
  for (let look = 0; look < LOOKS; look++) {
    await sleep(BETWEEN_LOOKS)
    if (existsSync(installer)) return
  }
  throw new Error(`The package holds no ${path.basename(installer)}.`)
}
