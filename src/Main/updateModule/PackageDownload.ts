import path from 'node:path'
import type { DownloadOutcome, DownloadRecord } from '@share/moduleTypes/update.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { Download, type ShellWindow } from '../../shell/index.ts'
import { logger } from '../logger/index.ts'
import { getStoreData, setStoreData } from '../storeModule/index.ts'

/** The one download of a new version that the main window hears of and controls. */
export class PackageDownload {
  private current?: Download

  constructor(private readonly window: Pick<ShellWindow, 'send'>) {}

  downloadFile(savePath: string, downloadUrl: string) {
    this.current?.cancel()
    let told: number | undefined
    const download: Download = new Download(downloadUrl, savePath, (received, total) => {
      const percent = total ? Math.trunc((100 * received) / total) : 0
      if (this.current === download && percent !== told) this.tellProgress((told = percent))
    })
    this.current = download
    void this.tellOutcome(download, path.dirname(savePath))
  }

  pause() {
    this.current?.pause()
  }

  resume() {
    this.current?.resume()
  }

  cancel() {
    if (!this.current) return
    this.current.cancel()
    this.current = undefined
    this.tellProgress(0)
  }

  private tellProgress(percent: number) {
    void this.window.send('DOWNLOAD_FILE', percent)
  }

  private async tellOutcome(download: Download, folder: string) {
    const end = await download.finished.catch((error: Error) => `interrupted (${error.message})`)
    if (end !== 'completed') logger.error(`Download failed: ${end}`)
    if (this.current !== download) return
    this.current = undefined

    let outcome: DownloadOutcome = { status: 'cancel', path: '' }
    if (end === 'completed') {
      const record = getStoreData<DownloadRecord>(SettingsStoreTypes.DOWNLOAD_NOW)
      setStoreData(SettingsStoreTypes.DOWNLOAD_NOW, { ...record, state: 1 })
      outcome = { status: 'completed', path: folder }
    }
    await this.window.send('DOWNLOAD_FILE_SUCCESS', outcome)
  }
}
