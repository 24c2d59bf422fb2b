import { renderResourcePath } from '@share/paths/renderResourcePath'
import { path } from '../../commonUtils/hostServices'

/** A book's files would litter the desktop, so a folder on it takes them. */
export const notTheDesktop = (folder: string) =>
  folder === renderResourcePath.DESKTOP_PATH ? path.join(folder, 'flipbook') : folder
