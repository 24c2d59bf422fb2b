import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { mayLeaveProject } from '@render/commands/project/checkProjectSaveStatus.ts'
import { importNewBook } from '@render/commands/project/importNewBook.ts'
import { openFolder } from '@render/commands/project/openFolder.ts'
import { chooseVdpkToOpen } from '@render/commands/project/openProject.ts'
import { openInWorkspace } from '@render/commands/project/openInWorkspace.ts'
import { getRecentFiles, initList } from '@render/commands/project/recentProjects.ts'
import { saveAs, savePro } from '@render/commands/project/saveProject.ts'
import { closeWindow } from '@render/commands/windowControls.ts'
import { toggleHomePage } from '@render/commands/router.ts'
import { store } from '@render/store/index.ts'
import type { Menu, MenuEntry } from './menu.ts'

async function open() {
  if (await mayLeaveProject('open')) await chooseVdpkToOpen()
}

async function importPublished() {
  if (await mayLeaveProject('folder')) await openFolder().catch((error) => console.info(error.message))
}

async function listRecent(): Promise<MenuEntry[]> {
  return initList(await getRecentFiles()).map(({ name, path }) => ({
    label: () => name,
    tip: path,
    run: async () => {
      if (await mayLeaveProject('open')) await openInWorkspace(path)
    }
  }))
}

async function returnToStartPage() {
  if (await mayLeaveProject('home')) await toggleHomePage(true)
}

export const ToolBarFile: Menu = {
  name: 'file',
  title: () => i18n.t('toolbar.file'),
  groups: [
    [
      { label: () => i18n.t('toolBarFile.importPdf'), run: () => importNewBook('pdf') },
      { label: () => i18n.t('toolBarFile.importImg'), run: () => importNewBook('image') },
      { label: () => i18n.t('toolBarFile.reImport'), run: () => store.ToolBar.OPEN_REIMPORT(true) }
    ],
    [
      { label: () => i18n.t('toolBarFile.open'), run: open },
      { label: () => i18n.t('openFolder.importHTML'), run: importPublished },
      { label: () => i18n.t('toolBarFile.Recent'), list: listRecent, listRows: 7 }
    ],
    [
      { label: () => i18n.t('toolBarFile.save'), run: savePro },
      { label: () => i18n.t('toolBarFile.saveAs'), run: saveAs }
    ],
    [
      { label: () => i18n.t('toolBarFile.close'), run: returnToStartPage },
      { label: () => i18n.t('toolBarFile.exit'), run: closeWindow }
    ]
  ]
}
