import { showOpenWindow } from '@render/commonUtils/fileDialogs.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'

export type IconFilter = { name: string; extensions: string[] }

export async function chooseIcon(filter: IconFilter): Promise<string | undefined> {
  const [icon] = await showOpenWindow({
    title: i18n.t('outputApk.choose'),
    filters: [filter],
    properties: ['openFile']
  })
  return icon
}
